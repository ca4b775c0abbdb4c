"""A map's banner: the middle of its scenery as one picture, content/maps/<name>.svg."""
import json, os, re, sys
import xml.etree.ElementTree as Tree
from shapes import CONTENT, picture

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), '../figures'))
from pack import collect

WIDTH, HEIGHT, TOP = 1080, 480, 400 # the strip of the screen that it shows
CAMERA = 300 # how far the hero has walked; no layer has begun anew by then
Tree.register_namespace('', 'http://www.w3.org/2000/svg')

def draw(name):
    gradients, body = [], ''
    with open(f'{CONTENT}maps/{name}/map.json') as file: layers = json.load(file)['layers']
    for i, layer in enumerate(layers):
        if 'count' in layer or 'pieces' in layer or layer.get('front') or layer.get('blend'): continue
        x, y = -round(CAMERA * layer['speed']), layer['y'] - TOP
        opacity = layer.get('pulse', [1])[0]
        if opacity == 0 and len(layer['pulse']) < 3: continue # of two that take turns, one is enough
        root = Tree.parse(f"{CONTENT}maps/{name}/{layer['picture']}.svg").getroot()
        size = 1 if layer['speed'] else WIDTH / float(root.get('width')) # what stands still is as wide as the screen
        own = lambda element: re.sub(r'(id="|url\(#)', rf'\g<1>l{i}_', re.sub(r' xmlns="[^"]*"', '', Tree.tostring(element, encoding='unicode')).strip()) + '\n'
        body += f'<g transform="translate({x} {y})' + (f' scale({size:g})' if size != 1 else '') + '">\n'
        for element in root:
            if element.tag.endswith('defs'): gradients += [own(gradient).strip() for gradient in element]; continue
            points = []
            collect(element, (size, 0, 0, size, x, y), 0, points)
            across, down = [p[0] for p in points], [p[1] for p in points]
            if max(across) > 0 and min(across) < WIDTH and max(down) > 0 and min(down) < HEIGHT: body += own(element)
        body += '</g>\n'
    picture('maps/' + name, WIDTH, HEIGHT, gradients, body)
