"""Turns a figure into plain paths and cuts it with a circle, since the game's reader of drawings cuts nothing itself.

    shapes = flatten(fighter('pets/tiger_cub', 0, 0, 1))       everything in one list, no groups
    markup(shapes, scale=0.5, x=64, y=64)                      back to SVG, moved and scaled
    markup(shapes, ..., cut=(64, 64, 52))                      and only what lies in that circle
"""
import math, re
import xml.etree.ElementTree as Tree

NUMBER = re.compile(r'-?(?:\d+\.?\d*|\.\d+)(?:e-?\d+)?')
LOOK = ('fill', 'stroke', 'stroke-width', 'fill-opacity', 'stroke-opacity', 'fill-rule', 'opacity')

def times(a, b): return (a[0]*b[0]+a[2]*b[1], a[1]*b[0]+a[3]*b[1], a[0]*b[2]+a[2]*b[3], a[1]*b[2]+a[3]*b[3], a[0]*b[4]+a[2]*b[5]+a[4], a[1]*b[4]+a[3]*b[5]+a[5])
def moved(m, p): return (m[0]*p[0]+m[2]*p[1]+m[4], m[1]*p[0]+m[3]*p[1]+m[5])

def matrix(text):
    out = (1, 0, 0, 1, 0, 0)
    for name, values in re.findall(r'(\w+)\(([^)]*)\)', text or ''):
        v = [float(x) for x in NUMBER.findall(values)]
        if name == 'matrix': m = v
        elif name == 'translate': m = (1, 0, 0, 1, v[0], v[1] if len(v) > 1 else 0)
        elif name == 'scale': m = (v[0], 0, 0, v[-1], 0, 0)
        else:
            c, s = math.cos(math.radians(v[0])), math.sin(math.radians(v[0])); m = (c, s, -s, c, 0, 0)
            if len(v) > 2: m = times(times((1, 0, 0, 1, v[1], v[2]), m), (1, 0, 0, 1, -v[1], -v[2]))
        out = times(out, m)
    return out

def arc(p, r, s, turn, large, sweep, q):
    """An elliptic arc as curves."""
    if not r or not s or p == q: return [(p, q, q)]
    c, d = math.cos(math.radians(turn)), math.sin(math.radians(turn))
    x, y = (c*(p[0]-q[0]) + d*(p[1]-q[1]))/2, (-d*(p[0]-q[0]) + c*(p[1]-q[1]))/2
    k = x*x/r/r + y*y/s/s
    if k > 1: r, s = r*math.sqrt(k), s*math.sqrt(k)
    k = math.sqrt(max(0, (r*r*s*s - r*r*y*y - s*s*x*x) / (r*r*y*y + s*s*x*x))) * (-1 if large == sweep else 1)
    u, v = k*r*y/s, -k*s*x/r
    mx, my = c*u - d*v + (p[0]+q[0])/2, d*u + c*v + (p[1]+q[1])/2
    a, b = math.atan2((y-v)/s, (x-u)/r), math.atan2((-y-v)/s, (-x-u)/r)
    if sweep and b < a: b += 2*math.pi
    if not sweep and b > a: b -= 2*math.pi
    count = max(1, math.ceil(abs(b-a) / 1.6)); step = (b-a)/count; h = 4/3*math.tan(step/4)
    at = lambda x, y: (mx + c*r*x - d*s*y, my + d*r*x + c*s*y)
    out = []
    for i in range(count):
        e, f = a + i*step, a + (i+1)*step
        out.append((at(math.cos(e) - h*math.sin(e), math.sin(e) + h*math.cos(e)), at(math.cos(f) + h*math.sin(f), math.sin(f) - h*math.cos(f)), at(math.cos(f), math.sin(f))))
    return out

def lines(d):
    """A path as a list of (points, closed): the first point, then pieces of one point (a line) or three (a curve)."""
    out, at, first, last = [], (0, 0), (0, 0), None
    for letter, text in re.findall(r'([MLHVCSQTAZmlhvcsqtaz])([^MLHVCSQTAZmlhvcsqtaz]*)', d):
        kind, near = letter.upper(), letter.islower()
        v = [float(x) for x in NUMBER.findall(text)]
        if kind == 'Z':
            if out: out[-1][1] = True
            at = first; continue
        size = dict(M=2, L=2, H=1, V=1, C=6, S=4, Q=4, T=2, A=7)[kind]
        for i in range(0, len(v) - size + 1, size):
            w = v[i:i+size]; o = at if near else (0, 0)
            point = lambda j: (w[j] + o[0], w[j+1] + o[1])
            if kind == 'M' and i == 0: at = first = point(0); out.append([[at], False]); last = None; continue
            if not out or out[-1][1]: out.append([[at], False])
            pieces, before = out[-1][0], at
            if kind in 'ML': at = point(0); pieces.append((at,))
            elif kind == 'H': at = (w[0] + o[0], at[1]); pieces.append((at,))
            elif kind == 'V': at = (at[0], w[0] + o[1]); pieces.append((at,))
            elif kind == 'C': pieces.append((point(0), point(2), point(4))); last, at = point(2), point(4)
            elif kind == 'S': pieces.append(((2*at[0]-last[0], 2*at[1]-last[1]) if last else at, point(0), point(2))); last, at = point(0), point(2)
            elif kind == 'Q':
                q, e = point(0), point(2); pieces.append(((at[0]+2/3*(q[0]-at[0]), at[1]+2/3*(q[1]-at[1])), (e[0]+2/3*(q[0]-e[0]), e[1]+2/3*(q[1]-e[1])), e)); at = e
            elif kind == 'A': e = point(5); pieces.extend(arc(at, abs(w[0]), abs(w[1]), w[2], w[3] != 0, w[4] != 0, e)); at = e
            if kind not in 'CS': last = None
    return out

def outline(tag, a):
    f = lambda name: float(a.get(name, 0))
    if tag == 'path': return a['d']
    if tag in ('circle', 'ellipse'): r, s = (f('r'),)*2 if tag == 'circle' else (f('rx'), f('ry')); return f'M{f("cx")-r},{f("cy")} A{r},{s} 0 1 1 {f("cx")+r},{f("cy")} A{r},{s} 0 1 1 {f("cx")-r},{f("cy")} Z'
    if tag == 'rect': return f'M{f("x")},{f("y")} H{f("x")+f("width")} V{f("y")+f("height")} H{f("x")} Z'
    if tag == 'line': return f'M{f("x1")},{f("y1")} L{f("x2")},{f("y2")}'
    if tag in ('polygon', 'polyline'): return 'M' + a['points'] + (' Z' if tag == 'polygon' else '')

def flatten(text):
    """Every shape as (lines, look) in one system; what shines through a gradient is left out."""
    out = []
    def walk(element, m, look):
        tag, look = element.tag.split('}')[-1], {**look, **{k: element.get(k) for k in LOOK if element.get(k)}}
        m = times(m, matrix(element.get('transform')))
        d = outline(tag, element.attrib)
        if d and 'url' not in look.get('fill', '') and (look.get('fill') != 'none' or look.get('stroke')):
            size = math.sqrt(abs(m[0]*m[3] - m[1]*m[2]))
            move = lambda pieces: [moved(m, pieces[0])] + [tuple(moved(m, p) for p in piece) for piece in pieces[1:]]
            out.append(([(move(pieces), closed) for pieces, closed in lines(d)], {**look, 'stroke-width': float(look.get('stroke-width', 1)) * size}))
        for child in element: walk(child, m, look)
    walk(Tree.fromstring(f'<svg>{text}</svg>'), (1, 0, 0, 1, 0, 0), {})
    return out

def box(shapes):
    """Left, top, right, bottom of what is drawn."""
    points = [p for line, _ in shapes for pieces, _ in line for p in [pieces[0]] + [q for piece in pieces[1:] for q in piece]]
    return min(p[0] for p in points), min(p[1] for p in points), max(p[0] for p in points), max(p[1] for p in points)

def chain(pieces):
    """Curves as short straight lines."""
    out = [pieces[0]]
    for piece in pieces[1:]:
        a = out[-1]
        if len(piece) == 1: out.append(piece[0]); continue
        b, c, d = piece; count = max(2, min(10, int(math.dist(a, d) / 5) + 2))
        for i in range(1, count + 1):
            t = i/count; s = 1 - t
            out.append(tuple(s*s*s*a[k] + 3*s*s*t*b[k] + 3*s*t*t*c[k] + t*t*t*d[k] for k in (0, 1)))
    return out

def clipped(points, cx, cy, r, sides=40):
    """A closed line cut with a circle, which has corners enough."""
    for i in range(sides):
        a, b = 2*math.pi*i/sides, 2*math.pi*(i+1)/sides
        px, py, qx, qy = cx + r*math.cos(a), cy + r*math.sin(a), cx + r*math.cos(b), cy + r*math.sin(b)
        side = lambda p: (qx-px)*(p[1]-py) - (qy-py)*(p[0]-px)
        out = []
        for j, p in enumerate(points):
            before = points[j-1]; u, v = side(before), side(p)
            if (u >= 0) != (v >= 0): t = u/(u-v); out.append((before[0] + t*(p[0]-before[0]), before[1] + t*(p[1]-before[1])))
            if v >= 0: out.append(p)
        points = out
        if not points: break
    return points
def inside(points, cx, cy, r):
    """The pieces of an open line that lie in a circle."""
    out, run = [], []
    for a, b in zip(points, points[1:]):
        count = max(1, int(math.dist(a, b) / 2))
        for i in range(count):
            p = (a[0] + (b[0]-a[0])*i/count, a[1] + (b[1]-a[1])*i/count)
            if math.dist(p, (cx, cy)) <= r: run.append(p)
            elif run: out.append(run); run = []
    if points and math.dist(points[-1], (cx, cy)) <= r: run.append(points[-1])
    return [thin(run) for run in out + [run] if len(run) > 1]
def thin(points, most=0.35):
    """Leaves out points that change nothing."""
    if len(points) < 3: return points
    (ax, ay), (bx, by) = points[0], points[-1]; long = math.dist(points[0], points[-1])
    far, at = max((abs((bx-ax)*(ay-p[1]) - (ax-p[0])*(by-ay))/long if long > 0.01 else math.dist(points[0], p), i) for i, p in enumerate(points[1:-1], 1))
    return thin(points[:at+1], most)[:-1] + thin(points[at:], most) if far > most else [points[0], points[-1]]

def markup(shapes, scale=1, x=0, y=0, cut=None, recolour=None, digits=0, least=3):
    """`recolour` turns one colour into another; what is smaller than `least` falls away."""
    number = lambda v: f'{v:.{digits}f}'.rstrip('0').rstrip('.') if digits else f'{v:.0f}'
    def write(p): return f'{number(p[0])},{number(p[1])}'.replace('-0,', '0,')
    def drawn(pieces, closed): return f'M{write(pieces[0])}' + ''.join((' L' if len(q) == 1 else ' C') + ' '.join(map(write, q)) for q in pieces[1:]) + (' Z' if closed else '')
    out, shift = [], lambda p: (p[0]*scale + x, p[1]*scale + y)
    for line, look in shapes:
        line = [([shift(pieces[0])] + [tuple(map(shift, q)) for q in pieces[1:]], closed) for pieces, closed in line]
        fill, stroke, width = look.get('fill', '#000000'), look.get('stroke'), look['stroke-width'] * scale
        if recolour: fill, stroke = recolour(fill), recolour(stroke) if stroke else None
        more = ''.join(f' {k}="{look[k]}"' for k in ('fill-opacity', 'stroke-opacity', 'fill-rule') if k in look and (k != 'stroke-opacity' or stroke))
        pen = f' stroke="{stroke}" stroke-width="{number(width)}" stroke-linecap="round" stroke-linejoin="round"' if stroke and stroke != 'none' else ''
        spots = [p for pieces, _ in line for p in [pieces[0]] + [q for piece in pieces[1:] for q in piece]]
        if math.dist((min(p[0] for p in spots), min(p[1] for p in spots)), (max(p[0] for p in spots), max(p[1] for p in spots))) + (width if pen else 0) < least: continue
        reach = max(math.dist(p, cut[:2]) for p in spots) if cut else 0
        if not cut or reach <= cut[2]:
            out.append(f'<path d="{" ".join(drawn(*l) for l in line)}" fill="{fill}"{more}{pen}/>\n'); continue
        chains = [(chain(pieces), closed) for pieces, closed in line]
        if fill != 'none':
            kept = [thin(p + p[:1]) for p in (clipped(c, *cut) for c, _ in chains) if len(p) > 2]
            if kept: out.append('<path d="' + ' '.join('M' + ' L'.join(map(write, p[:-1])) + ' Z' for p in kept) + f'" fill="{fill}"{more}/>\n')
        if pen:
            kept = [p for c, closed in chains for p in inside(c + c[:1] if closed else c, *cut)]
            if kept: out.append('<path d="' + ' '.join('M' + ' L'.join(map(write, p)) for p in kept) + f'" fill="none"{more}{pen}/>\n')
    return ''.join(out)
