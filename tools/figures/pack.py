#!/usr/bin/env python3
"""Lays the parts of a sheet out anew and writes down where they are.

    pack.py content/figures/hero/body.svg ...

A sheet holds one group a part: <g id="head"> ... </g>, drawn around (0, 0), which is the
pivot. This program sets each group's translate(), the sheet's size, and writes the cells and
pivots to the JSON file beside it. Run it after every change to a sheet.
"""
import json, math, re, sys
import xml.etree.ElementTree as Tree

def times(a, b):
    return (a[0]*b[0]+a[2]*b[1], a[1]*b[0]+a[3]*b[1], a[0]*b[2]+a[2]*b[3], a[1]*b[2]+a[3]*b[3],
            a[0]*b[4]+a[2]*b[5]+a[4], a[1]*b[4]+a[3]*b[5]+a[5])

def matrix(text):
    result = (1, 0, 0, 1, 0, 0)
    for kind, values in re.findall(r'(\w+)\(([^)]*)\)', text or ''):
        v = [float(x) for x in re.split(r'[ ,]+', values.strip())]
        if kind == 'translate': step = (1, 0, 0, 1, v[0], v[1] if len(v) > 1 else 0)
        elif kind == 'scale': step = (v[0], 0, 0, v[-1], 0, 0)
        elif kind == 'rotate':
            c, s = math.cos(math.radians(v[0])), math.sin(math.radians(v[0]))
            step = (c, s, -s, c, 0, 0)
            if len(v) > 1: step = times(times((1, 0, 0, 1, v[1], v[2]), step), (1, 0, 0, 1, -v[1], -v[2]))
        else: step = tuple(v)
        result = times(result, step)
    return result

def path_points(text):
    """Corners and control points: the curve never leaves their box."""
    tokens = re.findall(r'[A-Za-z]|-?(?:\d+\.?\d*|\.\d+)(?:e-?\d+)?', text)
    points, x, y, startX, startY, i, command = [], 0, 0, 0, 0, 0, 'M'
    counts = dict(M=2, L=2, H=1, V=1, C=6, S=4, Q=4, T=2, Z=0)
    while i < len(tokens):
        if tokens[i].isalpha():
            command = tokens[i]; i += 1
        kind, relative = command.upper(), command.islower()
        if kind == 'Z':
            x, y = startX, startY
            continue
        v = [float(t) for t in tokens[i:i+counts[kind]]]; i += counts[kind]
        if kind == 'H': v = [v[0] + (x if relative else 0), y]
        elif kind == 'V': v = [x, v[0] + (y if relative else 0)]
        elif relative: v = [value + (y if n % 2 else x) for n, value in enumerate(v)]
        points += list(zip(v[::2], v[1::2]))
        x, y = v[-2:]
        if kind == 'M':
            startX, startY = x, y
            command = 'l' if relative else 'L'
    return points

def collect(element, place, stroke, out):
    place = times(place, matrix(element.get('transform')))
    width = float(element.get('stroke-width', stroke))
    get = lambda name: float(element.get(name, 0))
    kind = element.tag.split('}')[-1]
    points = []
    if kind == 'path': points = path_points(element.get('d'))
    elif kind in ('circle', 'ellipse'):
        rx, ry = (get('r'), get('r')) if kind == 'circle' else (get('rx'), get('ry'))
        points = [(get('cx')+a*rx, get('cy')+b*ry) for a in (-1, 1) for b in (-1, 1)]
    elif kind == 'rect': points = [(get('x')+a*get('width'), get('y')+b*get('height')) for a in (0, 1) for b in (0, 1)]
    elif kind == 'line': points = [(get('x1'), get('y1')), (get('x2'), get('y2'))]
    elif kind in ('polygon', 'polyline'):
        v = [float(x) for x in re.findall(r'-?[\d.]+', element.get('points'))]
        points = list(zip(v[::2], v[1::2]))
    edge = width / 2 * math.hypot(place[0], place[1])
    for x, y in points:
        px, py = place[0]*x+place[2]*y+place[4], place[1]*x+place[3]*y+place[5]
        out += [(px-edge, py-edge), (px+edge, py+edge)]
    for child in element: collect(child, place, width, out)

def lay(boxes, limit):
    """Rows of parts, the tall ones first: the sheet's size, and where each part is."""
    x = y = 2; row = width = 0; cells = {}
    for part, left, top, w, h in sorted(boxes, key=lambda b: -b[4]):
        if x + w + 2 > limit: x, y, row = 2, y + row + 2, 0
        cells[part] = dict(cell=[x, y, w, h], pivot=[x-left, y-top])
        x, row = x + w + 2, max(row, h)
        width = max(width, x)
    return width, y + row + 2, cells

def pack(name):
    text = open(name).read()
    boxes = []
    for group in Tree.fromstring(text):
        if not group.tag.endswith('}g') or not group.get('id'): continue
        points = []
        for child in group: collect(child, (1, 0, 0, 1, 0, 0), float(group.get('stroke-width', 0)), points)
        left, top = (math.floor(min(p[n] for p in points)) - 1 for n in (0, 1))
        right, bottom = (math.ceil(max(p[n] for p in points)) + 1 for n in (0, 1))
        boxes.append((group.get('id'), left, top, right-left, bottom-top))
    widest = max(b[3] for b in boxes) + 4
    tried = [lay(boxes, limit) for limit in range(widest, 2 * widest + 200)]
    width, height, cells = min(tried, key=lambda sheet: sheet[0] * sheet[1] * max(sheet[:2])) # small, and not long
    for part, cell in cells.items():
        text = re.sub(r'<g id="%s"( transform="[^"]*")?' % part,
                      '<g id="%s" transform="translate(%d %d)"' % (part, *cell['pivot']), text)
    text = re.sub(r'<svg [^>]*>', f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">', text, count=1)
    open(name, 'w').write(text)
    lines = [f'  "{part}": {json.dumps(cells[part])}' for part, *_ in boxes]
    open(name[:-3] + 'json', 'w').write('{\n' + ',\n'.join(lines) + '\n}\n')

if __name__ == '__main__':
    for name in sys.argv[1:]: pack(name)
