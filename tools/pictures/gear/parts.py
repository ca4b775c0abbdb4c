"""What all worn things are made of: materials, outlines that mirror themselves, tassels, gems, light.

Everything is drawn around (0, 0) in a square of 128 with an ink edge 5 wide, like the other precious things.
"""
import math, re
from scenes.items import INK, GOLD, GOLD_SHADE, emblem, shine, solid
from shapes import CONTENT, circle, line, linear, path, picture, place, radial

# Light, middle and dark of each material. Blades and plates take the gradient, small pieces the flat tones.
TONES = dict(
    bone='#FBF1D8 #E0CDA2 #A88C5E', wood='#EDC58E #C48F56 #8A5A34', bark='#B98E66 #8A6040 #5A3C2A', rust='#D9A583 #A87256 #6C4436', iron='#D5DDE2 #9BA8B2 #5F6C78',
    steel='#FFFFFF #D6E1E8 #8FA2B2', copper='#FFCBA0 #D98850 #96501F', clay='#F2B48C #CC7C54 #8E4A30', jade='#C4F7DA #58CFA0 #1F8C68', white='#FFFFFF #EFEBDF #B4B0B8', ink='#75708C #454058 #26222F',
    red='#FF9C82 #D84C38 #8F2A20', orange='#FFC684 #F0883A #B0511C', yellow='#FFF0A8 #F5C443 #B57A1E', green='#C2E69A #76B058 #3F7238', moss='#BECB92 #82925A #4C5A38', teal='#A8E8E0 #45A8A4 #1F6468', blue='#B4DCFF #4F8FDC #28508F',
    navy='#93A8DA #465C9C #26345F', violet='#DCC6FF #8F68D4 #4E3288', pink='#FFD3E4 #EE7FAC #A83C6C', sack='#DCC7A0 #B0946A #6E5840', leather='#DCA06C #A0623A #5E3620', fur='#E2AE78 #B0703C #6E4020', cream='#FFF8E6 #EBDAB4 #B49C70', night='#6B8098 #32465A #1D2A38',
    ice='#FFFFFF #C6EBFA #78B4DC', moon='#FFFFFF #E2E8FF #A4B0EA', peach='#FFE6CC #FFB08E #D8694E')
TONES = {name: tones.split() for name, tones in TONES.items()} | dict(gold=['#FFF0B4', '#F2C04E', '#B97A24'], silver=['#FFFFFF', '#C9D5E0', '#7E90A4'])
light, flat, dark = ({name: tones[i] for name, tones in TONES.items()} for i in range(3))

AURAS = dict(fox='#FF8A2E', wave='#3FA8FF', moon='#C3B4FF', bolt='#FFE04A', heaven='#FFF3C0', void='#35E8C8')
GRADIENTS = [linear(name, (0, a), (0.5, b), (1, c)) for name, (a, b, c) in TONES.items()]
GRADIENTS += [radial('aura_' + name, (0, colour, 0.85), (0.55, colour, 0.4), (1, colour, 0)) for name, colour in AURAS.items()]

def of(material): return f'url(#{material})'

# ---------- every drawing fills its square, whatever hangs from it

def bounds(markup):
    """Left, top, right and bottom of what is drawn, with its edges. Light doesn't count."""
    stack, xs, ys = [(1, 0, 0, 1, 0, 0)], [], []
    def after(m, k): return (m[0]*k[0]+m[2]*k[1], m[1]*k[0]+m[3]*k[1], m[0]*k[2]+m[2]*k[3], m[1]*k[2]+m[3]*k[3], m[0]*k[4]+m[2]*k[5]+m[4], m[1]*k[4]+m[3]*k[5]+m[5])
    def add(x, y, r):
        a, b, c, d, e, f = stack[-1]
        r *= math.sqrt(abs(a*d - b*c))
        xs.extend((a*x+c*y+e-r, a*x+c*y+e+r)); ys.extend((b*x+d*y+f-r, b*x+d*y+f+r))
    widths = [0]
    for tag, text in re.findall(r'<(/?\w+)([^>]*)>', markup):
        if tag == '/g': stack.pop(); widths.pop()
        moved = stack[-1]
        for kind, values in re.findall(r'(translate|rotate|scale|matrix)\(([^)]*)\)', text):
            v = [float(value) for value in values.split()]
            if kind == 'matrix': moved = after(moved, v); continue
            turn = math.radians(v[0])
            moved = after(moved, {'translate': (1, 0, 0, 1, v[0], v[-1]), 'scale': (v[0], 0, 0, v[-1], 0, 0), 'rotate': (math.cos(turn), math.sin(turn), -math.sin(turn), math.cos(turn), 0, 0)}[kind])
        of = dict(re.findall(r'([\w-]+)="([^"]*)"', text))
        wide = float(of.get('stroke-width', widths[-1]))
        if tag == 'g': stack.append(moved); widths.append(wide); continue
        if 'aura' in of.get('fill', ''): continue
        wide = 0 if of.get('stroke') == 'none' else wide / 2
        if tag == 'circle': add(float(of['cx']), float(of['cy']), float(of['r']) + wide)
        if tag != 'path': continue
        stack.append(moved)
        at = (0, 0)
        for command, values in re.findall(r'([MLCQ])([^MLCQZ]*)', of['d']):
            points = [tuple(map(float, pair.split(','))) for pair in values.split()]
            size = dict(M=1, L=1, C=3, Q=2)[command]
            for i in range(0, len(points), size):
                piece = [at, *points[i:i+size]]
                for t in (k / 8 for k in range(1, 9)):
                    row = piece
                    while len(row) > 1: row = [(a[0]+(b[0]-a[0])*t, a[1]+(b[1]-a[1])*t) for a, b in zip(row, row[1:])]
                    add(*row[0], wide)
                at = piece[-1]
        stack.pop()
    return min(xs), min(ys), max(xs), max(ys)

def thing(name, body, turn=0, flip=False, most=1.15, behind=''):
    """Turns a drawing, sizes it to its square and saves it. `behind` stays where it is."""
    left, top, right, bottom = bounds(place(0, 0, 1, body, flip, turn))
    size = min(most, 124 / max(right - left, bottom - top))
    moved = f'{64 - size*(left+right)/2:.1f} {64 - size*(top+bottom)/2:.1f}'
    short(name, (place(64, 64, 1, behind) if behind else '') + place(0, 0, size, body, flip, turn).replace('translate(0 0)', f'translate({moved})', 1))
ROUND = ' stroke-linecap="round" stroke-linejoin="round"'
def short(name, body):
    """All ends are round: said once, not on every line."""
    folder = 'costumes' if name.startswith('costume') else 'equipment'
    picture(f'pictures/{folder}/{name}', 128, 128, GRADIENTS, f'<g{ROUND}>\n{body.replace(ROUND, "")}</g>\n')

# ---------- outlines: half of one is written, the other half follows

def mirrored(half, axis):
    """Completes an outline at the vertical axis ('x', written from top to foot, right side) or at the lying one ('y').
    Returns the whole and the second half alone, for its shade."""
    turn = (lambda p: (-p[0], p[1])) if axis == 'x' else (lambda p: (p[0], -p[1]))
    number = lambda p: f'{p[0]:g},{p[1]:g}'
    steps, at = [], None
    for command, values in re.findall(r'([MLCQ])([^MLCQ]*)', half):
        points = [tuple(map(float, pair.split(','))) for pair in values.split()]
        size = dict(M=1, L=1, C=3, Q=2)[command]
        for i in range(0, len(points), size):
            piece = points[i:i+size]
            if command != 'M': steps.append((command, at, piece))
            at = piece[-1]
    start = steps[0][1]
    back = ' '.join(command + ' '.join(number(turn(p)) for p in [*piece[-2::-1], before]) for command, before, piece in reversed(steps))
    end = number(turn(at))
    foot, head = ((0, at[1]), (0, start[1])) if axis == 'x' else ((at[0], 0), (start[0], 0))
    return f'{half} L{end} {back} Z', f'M{number(head)} L{number(foot)} L{end} {back} Z'

def even(half): return mirrored(half, 'x')[0]

def body(half, material, width=5, shade=None, side=0.55):
    """A standing thing that is the same left and right; its right side lies in shade."""
    whole, left = mirrored(half, 'x')
    right = re.sub(r'(-?[\d.]+),', lambda m: f'{-float(m[1]):g},', left)
    return solid(whole, of(material), width) + path(right, shade or dark[material], side)

# ---------- small pieces

def gem(x, y, r, colour, edge=3):
    return circle(x, y, r + edge, INK) + circle(x, y, r, colour) + circle(x - r*0.3, y - r*0.35, r*0.34, '#FFFFFF')
def ring(x, y, r, colour, width=5, edge=2.5):
    whole = lambda ink, wide: f'<circle cx="{x:g}" cy="{y:g}" r="{r:g}" fill="none" stroke="{ink}" stroke-width="{wide:g}"/>\n'
    return whole(INK, width + 2*edge) + whole(colour, width)
def cord(d, colour, width=5, edge=2.5, stripe=None):
    return line(d, INK, width + 2*edge) + line(d, colour, width) + (line(d, stripe, width*0.35) if stripe else '')
def tassel(x, y, material, s=1, turn=0, knot='gold'):
    """Hangs down from a point."""
    return place(x, y, s, solid('M-5,8 C-9,16 -10,26 -11,36 L-4,33 L0,38 L5,33 L11,36 C10,26 9,16 5,8 Z', flat[material], 3.5) + line('M-3,14 L-5,28', light[material], 2.5) + line('M4,14 L5,28', dark[material], 2.5) +
                 solid('M-6,-1 L6,-1 L7,9 L-7,9 Z', flat[knot], 3.5), turn=turn)
def streamers(x, y, material, s=1, turn=0):
    """Two ends of a sash."""
    return place(x, y, s, solid('M-3,0 C-12,8 -10,20 -18,30 L-8,28 L-5,35 C2,24 -2,10 4,0 Z', flat[material], 3.5) + solid('M-2,0 C2,10 4,18 2,30 L10,26 L16,31 C17,18 12,6 4,-2 Z', flat[material], 3.5) + line('M-4,6 C-8,14 -8,20 -12,26', light[material], 2.5), turn=turn)
def feather(x, y, s, turn, material='white', tip='ink'):
    return place(x, y, s, solid('M0,0 C-10,-10 -11,-26 0,-42 C11,-26 10,-10 0,0 Z', flat[material], 3.5) + path('M-7,-28 C-5,-34 -3,-38 0,-42 C3,-38 5,-34 7,-28 L0,-23 Z', flat[tip]) + line('M0,5 L0,-34', dark[material], 2.2), turn=turn)
def leaf(x, y, s, turn, material='green'):
    return place(x, y, s, solid('M0,0 C-11,-8 -10,-22 0,-32 C10,-22 11,-8 0,0 Z', flat[material], 3.5) + line('M0,2 L0,-24', dark[material], 2.5) + line('M-5,-12 C-5,-17 -3,-21 -1,-24', light[material], 2.2), turn=turn)
def turned(d, count, start=0):
    """A shape and its copies around the middle, as one path."""
    out = []
    for i in range(count):
        a = math.radians(start + 360/count*i)
        out.append(re.sub(r'(-?[\d.]+),(-?[\d.]+)', lambda m: f'{float(m[1])*math.cos(a)-float(m[2])*math.sin(a):.0f},{float(m[1])*math.sin(a)+float(m[2])*math.cos(a):.0f}', d))
    return ' '.join(out)
def flower(x, y, s, material='pink', heart='#FFE48A', petals=5):
    return place(x, y, s, solid(turned('M0,0 C-10,-6 -10,-18 -3,-20 L0,-17 L3,-20 C10,-18 10,-6 0,0 Z', petals), flat[material], 3) + line(turned('M0,-6 L0,-13', petals), light[material], 2.4) + circle(0, 0, 5, heart))
def wing(x, y, s, turn, material='white', flip=False):
    return place(x, y, s, solid('M0,0 C-2,-14 6,-26 26,-34 C26,-28 24,-24 21,-20 C26,-21 30,-21 33,-20 C31,-14 27,-10 22,-8 C26,-7 29,-6 31,-3 C24,5 10,8 0,0 Z', flat[material], 3.5) + line('M6,-4 C8,-14 13,-21 19,-25 M10,-2 C14,-9 20,-13 25,-15', dark[material], 2.5), flip, turn)
def cloud(x, y, s, material='white', flip=False):
    return place(x, y, s, solid('M-26,8 C-34,8 -34,-4 -25,-4 C-26,-14 -12,-18 -7,-10 C-2,-20 14,-18 14,-7 C24,-10 30,2 22,8 Z', flat[material], 3.5) + line('M-18,2 C-18,-6 -9,-6 -9,1 M2,2 C2,-8 13,-7 12,1', dark[material], 2.6), flip)
def tiger(x, y, s, edge=5):
    """The general's sign."""
    return place(x, y, s, solid('M-34,-22 C-48,-42 -26,-50 -18,-34 C-6,-38 6,-38 18,-34 C26,-50 48,-42 34,-22 C52,2 42,44 0,46 C-42,44 -52,2 -34,-22 Z', of('yellow'), edge) + line('M-9,-28 L9,-28 M-6,-18 L6,-18 M-42,2 L-29,5 M-41,16 L-29,15 M42,2 L29,5 M41,16 L29,15', INK, 5) + circle(-15, -2, 6.5, INK) + circle(15, -2, 6.5, INK) + circle(-17, -4, 2.4, '#FFFFFF') + circle(13, -4, 2.4, '#FFFFFF') +
                 solid('M-18,16 C-10,10 10,10 18,16 C16,34 -16,34 -18,16 Z', '#FFF6E4', 4) + solid('M-6,10 L6,10 L0,17 Z', flat['red'], 3) + line('M-10,24 L10,24', flat['red'], 5))
def studs(points, colour, r=3):
    return ''.join(circle(x, y, r + 1.6, INK) + circle(x, y, r, colour) for x, y in points)

def round_path(x, y, r, back=False):
    """A circle as a path; `back` runs the other way, which cuts a hole."""
    k, s = r * 0.5523, -1 if back else 1
    points = [(r, 0), (r, s*k), (k, s*r), (0, s*r), (-k, s*r), (-r, s*k), (-r, 0), (-r, -s*k), (-k, -s*r), (0, -s*r), (k, -s*r), (r, -s*k), (r, 0)]
    p = [f'{x+a:.4g},{y+b:.4g}' for a, b in points]
    return f'M{p[0]} C{" ".join(p[1:])} Z'
def donut(x, y, r, hole, material, width=5, shade=0.6):
    """A ring with some body: lit above, dark inside below."""
    return (solid(round_path(x, y, r) + ' ' + round_path(x, y, hole, True), of(material), width) +
            (place(x, y, 1, line(f'M{r*0.64:.3g},{r*0.5:.3g} C{r*0.3:.3g},{r*0.86:.3g} {-r*0.3:.3g},{r*0.86:.3g} {-r*0.62:.3g},{r*0.52:.3g}', dark[material], (r-hole)*0.3, shade) +
                         line(f'M{-r*0.78:.3g},{-r*0.12:.3g} C{-r*0.74:.3g},{-r*0.5:.3g} {-r*0.46:.3g},{-r*0.74:.3g} {-r*0.14:.3g},{-r*0.8:.3g}', '#FFFFFF', max(3, (r-hole)*0.2), 0.85)) if shade else ''))

def coin(x, y, s):
    return place(x, y, s, solid(round_path(0, 0, 30), of('gold'), 7) + f'<circle cx="0" cy="0" r="21" fill="none" stroke="{GOLD_SHADE}" stroke-width="4"/>\n' + solid('M-7,-7 L7,-7 L7,7 L-7,7 Z', '#6B4312', 3) + shine('M-23,-9 C-20,-16 -16,-20 -9,-23', 4.5))

# ---------- light, for Epic and better

def spark(x, y, r, colour='#FFFFFF'):
    k = r * 0.24
    return path(f'M{x:g},{y-r:g} L{x+k:g},{y-k:g} L{x+r:g},{y:g} L{x+k:g},{y+k:g} L{x:g},{y+r:g} L{x-k:g},{y+k:g} L{x-r:g},{y:g} L{x-k:g},{y-k:g} Z', colour)
def aura(name, x=0, y=0, r=62): return circle(x, y, r, f'url(#aura_{name})')
