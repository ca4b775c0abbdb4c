"""Puts the game's own fighters into a picture, so that a person looks the same everywhere.

    fighter('hero', 400, 900, 2.5, pose={'hips': [0, 4, 0], 'hand': [30, -90, -60]})
    fighter('enemies/fox_blade', 700, 900, 1.4, clip='attack_01', time=0.16, flip=True, light='#8FA0D0')

A pose is written as in the figures' poses.json.
"""
import json, math, os, re, sys
import xml.etree.ElementTree as Tree
from shapes import CONTENT, n

sys.path.insert(0, os.path.join(os.path.dirname(os.path.abspath(__file__)), '../figures'))
import pose as posing

FIGURES = CONTENT + 'figures/'
Tree.register_namespace('', 'http://www.w3.org/2000/svg')

def read(path):
    with open(FIGURES + path) as file: return json.load(file)

def sheet(path):
    """The parts of a sheet by name, each around its pivot, and the gradients they use."""
    root = Tree.parse(FIGURES + path).getroot()
    parts, gradients = {}, {}
    for child in root:
        if child.tag.endswith('defs'): gradients = {g.get('id'): text(g) for g in child}
        elif child.get('id'):
            name = child.attrib.pop('id'); child.attrib.pop('transform', None)
            parts[name] = text(child)
    return parts, gradients
def text(element):
    return re.sub(r' xmlns="[^"]*"', '', Tree.tostring(element, encoding='unicode')).strip() + '\n'

def tinted(markup, *tints):
    """All colours multiplied by the tints, as the game does it."""
    for tint in tints:
        if not tint: continue
        part = lambda colour: [int(colour[i:i+2], 16) for i in (1, 3, 5)]
        markup = re.sub(r'#[0-9A-Fa-f]{6}', lambda m: '#' + ''.join(f'{a*b//255:02X}' for a, b in zip(part(m[0]), part(tint))), markup)
    return markup

def value(keys, time, rest):
    """A track's value at a time; the last thing in a key may be its ease."""
    if not keys: return rest
    count = len(rest)
    before = [k for k in keys if k[0] <= time] or keys[:1]
    a, after = before[-1], [k for k in keys if k[0] > time]
    if not after or time <= a[0]: return a[1:1+count]
    b = after[0]
    u = posing.EASE[a[1+count] if len(a) > 1+count else 'both']((time - a[0]) / (b[0] - a[0]))
    return [p + (q - p) * u for p, q in zip(a[1:1+count], b[1:1+count])]

def fighter(folder, x, y, size, clip='idle_01', time=0, pose=None, wind=-320, wear=None, flip=False, light=None, swap={}, without=(), turn=0, flat=None, gradients=None):
    """Markup of a fighter whose feet stand at (x, y). `swap` exchanges parts: {'face': 'face_blink'}. `gradients` takes up those that its parts need; `flat` paints all in one colour."""
    figure = read(folder + '/figure.json')
    skeleton = read(f"skeletons/{figure['skeleton']}.json") if figure.get('skeleton') else figure
    bones = [{**b, **figure.get('place', {}).get(b['name'], {})} for b in skeleton['bones'] + (figure.get('bones', []) if skeleton is not figure else [])]
    parts = {}
    for name in figure['sheets'] + [figure['skins'][skin] for skin in (figure.get('wear', []) if wear is None else wear)]:
        drawn, needed = sheet(f'{folder}/{name}.svg')
        parts.update(drawn)
        if gradients is not None: gradients.update(needed)

    if pose: # held for two seconds, until hair and cloth hang as the wind wants it
        rig = posing.Rig({**skeleton, 'bones': bones}, {}, figure.get('cloth', {}))
        track, time = posing.make(rig, dict(length=2, wind=wind, poses=[dict(time=0, **pose), dict(time=2, **pose)]), {}), 2
    else: track = {**skeleton.get('clips', {}), **figure.get('clips', {})}[clip]

    places = {}
    for bone in bones:
        moves = track.get('bones', {}).get(bone['name'], {})
        [angle], (dx, dy), (sx, sy) = value(moves.get('angle'), time, [0]), value(moves.get('move'), time, [0, 0]), value(moves.get('scale'), time, [1, 1])
        a = math.radians(bone.get('angle', 0) + angle)
        own = (math.cos(a)*sx, math.sin(a)*sx, -math.sin(a)*sy, math.cos(a)*sy, bone['x'] + dx, bone['y'] + dy)
        p = places.get(bone.get('parent'), (1, 0, 0, 1, 0, 0))
        places[bone['name']] = (p[0]*own[0]+p[2]*own[1], p[1]*own[0]+p[3]*own[1], p[0]*own[2]+p[2]*own[3], p[1]*own[2]+p[3]*own[3],
                                p[0]*own[4]+p[2]*own[5]+p[4], p[1]*own[4]+p[3]*own[5]+p[5])
    out = ''
    for slot in figure.get('order') or skeleton['order']:
        own, moves = slot.get('part', slot['slot']), track.get('slots', {}).get(slot['slot'], {})
        name = ([k[1] for k in moves.get('part', []) if k[0] <= time] or [own])[-1]
        name = swap.get(slot['slot'], name)
        part = parts.get(name) or parts.get(own) if name else None
        if not part or slot['slot'] in without or value(moves.get('alpha'), time, [1])[0] <= 0: continue
        out += f'<g transform="matrix({" ".join(f"{v:.3f}" for v in places[slot["bone"]])})">\n{tinted(part, slot.get("tint"), light if slot.get("blend") != "add" else None)}</g>\n'
    if flat: out = re.sub(r'#[0-9A-Fa-f]{6}', flat, out)
    scale = size * figure.get('scale', 1)
    return f'<g transform="translate({n(x)} {n(y)}) rotate({turn}) scale({-scale if flip else scale:.3f} {scale:.3f})">\n{out}</g>\n'

def part(path, name, x, y, size, turn=0, light=None):
    """One part of a sheet, its pivot at (x, y)."""
    return f'<g transform="translate({x} {y}) rotate({turn}) scale({size})">\n{tinted(sheet(path)[0][name], light)}</g>\n'
