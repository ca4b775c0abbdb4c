"""What all landscapes share: writing SVG, and the shapes that repeat (peaks, pines, grass, stones, roofs).

The game's SVG reader knows paths, basic shapes, groups, transforms and gradients, but no <use>: a shape that repeats is a
function here that returns its markup. Coordinates are whole units of the 1080 x 1920 screen.
"""
import json, math, os, random, re

CONTENT = os.path.join(os.path.dirname(os.path.abspath(__file__)), '../../content/')

# ---------- files

def n(value):
    """A number as short as the eye allows."""
    return f'{value:.0f}'

def picture(path, width, height, gradients, body, soft=False):
    """Writes content/<path>.svg, with those of the gradients that the body uses. The large layers of a map are rastered no larger than they
    are, and soft light at a quarter of that: nobody sees it, and it leaves room for all else."""
    used = set(re.findall(r'url\(#(.*?)\)', body))
    gradients = [gradient for gradient in gradients if re.search(r'id="(.*?)"', gradient)[1] in used]
    most = f' data-most="{0.25 if soft else 1}"' if path.startswith('maps/') and path.count('/') == 2 and width >= 1000 else ''
    path = CONTENT + path + '.svg'
    os.makedirs(os.path.dirname(path), exist_ok=True)
    defs = '<defs>\n' + ''.join(f'  {gradient}\n' for gradient in gradients) + '</defs>\n' if gradients else ''
    with open(path, 'w') as file:
        file.write(f'<svg{most} xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="0 0 {width} {height}">\n'
                   f'{defs}{body.strip()}\n</svg>\n')

def write_map(name, light, shadow, layers):
    """Writes content/maps/<name>/map.json; the layers stand from back to front."""
    row = ',\n    '.join(json.dumps(layer) for layer in layers)
    with open(f'{CONTENT}maps/{name}/map.json', 'w') as file:
        file.write(f'{{\n  "field": {{"top": 900, "bottom": 1400}},\n  "light": "{light}",\n  "shadow": "{shadow}",\n'
                   f'  "layers": [\n    {row}\n  ]\n}}\n')

# ---------- gradients: stops are (place, colour) or (place, colour, opacity). The reader needs the percent signs.

def stops(values):
    return ''.join(f'<stop offset="{place}" stop-color="{colour}" stop-opacity="{opacity[0] if opacity else 1}"/>'
                   for place, colour, *opacity in values)
def linear(id, *values, x=0, y=1):
    return f'<linearGradient id="{id}" x1="0%" y1="0%" x2="{x*100}%" y2="{y*100}%">{stops(values)}</linearGradient>'
def radial(id, *values):
    return f'<radialGradient id="{id}" cx="50%" cy="50%" r="50%">{stops(values)}</radialGradient>'

# ---------- colours

def parts(colour):
    return [int(colour[i:i+2], 16) for i in (1, 3, 5)]
def mixed(markup, colour, share):
    """All colours as seen through a veil."""
    return re.sub(r'#[0-9A-F]{6}', lambda m: '#' + ''.join(f'{round(a + (b - a)*share):02X}' for a, b in zip(parts(m[0]), parts(colour))), markup)

# ---------- markup

def path(d, fill, opacity=None, stroke=None, width=None):
    more = f' fill-opacity="{opacity}"' if opacity is not None else ''
    if stroke: more += f' stroke="{stroke}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"'
    return f'<path d="{d}" fill="{fill}"{more}/>\n'
def line(d, stroke, width, opacity=None):
    more = f' stroke-opacity="{opacity}"' if opacity is not None else ''
    return f'<path d="{d}" fill="none" stroke="{stroke}" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"{more}/>\n'
def rect(x, y, width, height, fill):
    return f'<rect x="{n(x)}" y="{n(y)}" width="{n(width)}" height="{n(height)}" fill="{fill}"/>\n'
def circle(x, y, r, fill, opacity=None):
    more = f' fill-opacity="{opacity}"' if opacity is not None else ''
    return f'<circle cx="{n(x)}" cy="{n(y)}" r="{r:.3g}" fill="{fill}"{more}/>\n'
def place(x, y, scale, body, flip=False, turn=0):
    """Puts a shape drawn around (0, 0) somewhere."""
    size = f'{-scale:.2f} {scale:.2f}' if flip else f'{scale:.2f}'
    turned = f' rotate({turn:.1f})' if turn else ''
    return f'<g transform="translate({n(x)} {n(y)}){turned} scale({size})">\n{body}</g>\n'

def smooth(points):
    """A soft curve through points."""
    out = f'M{n(points[0][0])},{n(points[0][1])}'
    for i in range(len(points) - 1):
        a, b, c, d = points[max(0, i-1)], points[i], points[i+1], points[min(len(points)-1, i+2)]
        out += f' C{n(b[0]+(c[0]-a[0])/6)},{n(b[1]+(c[1]-a[1])/6)} {n(c[0]-(d[0]-b[0])/6)},{n(c[1]-(d[1]-b[1])/6)} {n(c[0])},{n(c[1])}'
    return out
def polygon(points):
    return 'M' + ' L'.join(f'{n(x)},{n(y)}' for x, y in points) + ' Z'

def wrapped(width, x, half, draw):
    """Draws a thing again at the other edge, so that the layer joins itself."""
    out = draw(x)
    if x - half < 0: out += draw(x + width)
    if x + half > width: out += draw(x - width)
    return out
def rolling(width, y, *waves, step=90):
    """An edge that rolls up and down and joins itself; each wave is (height, count in the width, offset)."""
    return [(x, y + sum(a * math.sin(2*math.pi*x/width*k + (o[0] if o else 0)) for a, k, *o in waves)) for x in range(0, width + 1, step)]
def below(edge, bottom, fill):
    """Everything from a rolling edge down to the bottom."""
    return path(f'{smooth(edge)} L{edge[-1][0]},{bottom} L{edge[0][0]},{bottom} Z', fill)

# ---------- landscape

def peak(x, w, h, base, fill, shade, seed):
    """A steep karst mountain with a shaded side; each seed gives another one."""
    r = random.Random(seed); k = lambda: r.uniform(-0.05, 0.05)
    side = [(-0.5, 0), (-0.40+k(), 0.30), (-0.33+k(), 0.52), (-0.25+k(), 0.72), (-0.17+k(), 0.90), (-0.03, 1.0),
            (0.12+k(), 0.94), (0.2+k(), 0.76), (0.30+k(), 0.56), (0.36+k(), 0.30), (0.5, 0)]
    p = [(x + a*w, base - b*h) for a, b in side]
    core = [p[5], (x+0.02*w, base-0.84*h), (x-0.05*w, base-0.62*h), (x+0.04*w, base-0.4*h), (x-0.02*w, base-0.2*h), (x+0.06*w, base)]
    return path(smooth(p) + ' Z', fill) + path(smooth(p[5:]) + ' L' + ' L'.join(f'{n(a)},{n(b)}' for a, b in core[::-1]) + ' Z', shade)

def cloud(x, y, s, fill, opacity=1):
    return (f'<path transform="translate({n(x)} {n(y)}) scale({s:.2f})" d="M-150,0 C-140,-22 -104,-22 -92,-12 C-84,-42 -30,-50 -12,-26 '
            f'C6,-52 62,-44 66,-16 C92,-30 136,-18 150,0 C110,8 60,4 20,7 C-30,10 -90,4 -150,0 Z" fill="{fill}" fill-opacity="{opacity}"/>\n')

def pine(x, y, s, leaf, shade, light, bark, flip=False, snow=None):
    """A bent pine with flat cushions of needles."""
    pad = 'M-62,8 C-70,-8 -50,-22 -34,-18 C-26,-36 8,-38 18,-24 C34,-34 62,-20 60,-4 C70,4 56,14 40,11 C10,16 -40,16 -62,8 Z'
    low = 'M-62,8 C-64,2 -62,-2 -56,-4 C-30,4 30,4 60,-3 C70,4 56,14 40,11 C10,16 -40,16 -62,8 Z'
    cap = 'M-58,0 C-66,-12 -48,-24 -34,-20 C-26,-38 8,-40 18,-26 C34,-36 62,-22 58,-6 C48,0 42,-10 32,-6 C24,2 14,-10 4,-4 C-8,4 -18,-10 -28,-4 C-38,2 -46,-8 -58,0 Z'
    out = path('M-16,4 C-8,-50 -26,-100 -6,-150 C4,-190 -8,-220 8,-270 L18,-268 C8,-220 20,-190 10,-150 C0,-100 18,-50 18,4 Z '
               'M-4,-120 L-50,-146 L-46,-152 L2,-134 Z M4,-160 L44,-188 L48,-180 L10,-146 Z', bark)
    for px, py, k in [(-58, -150, 1.0), (46, -190, 1.05), (-24, -238, 0.95), (30, -276, 0.7)]:
        cushion = path(pad, leaf) + path(low, shade)
        cushion += path(cap, snow) if snow else line('M-30,-14 C-20,-28 4,-30 14,-20', light, 4)
        out += place(px, py, k, cushion)
    if snow: out += path('M-44,8 C-26,-10 22,-12 42,8 C20,14 -24,14 -44,8 Z', snow)
    return place(x, y, s, out, flip)

def tuft(x, y, s, dark, light):
    """Grass: five blades, the last one lit."""
    return place(x, y, s,
        path('M-20,4 C-18,-8 -24,-18 -32,-26 C-18,-20 -12,-12 -10,-4 C-10,-18 -12,-30 -16,-42 C-4,-30 0,-16 0,-4 C2,-16 8,-28 18,-36 '
             'C14,-24 12,-12 12,-2 C16,-10 24,-16 32,-18 C26,-10 22,-4 20,4 Z', dark) +
        path('M0,2 C2,-14 8,-26 16,-33 C13,-22 12,-12 12,2 Z', light))

def stone(x, y, s, fill, shade, light):
    return place(x, y, s,
        path('M-30,6 C-34,-8 -20,-20 -4,-20 C16,-22 32,-10 31,5 C20,11 -20,12 -30,6 Z', fill) +
        path('M-30,6 C-32,0 -31,-5 -28,-9 C-14,0 14,2 31,3 L31,5 C20,11 -20,12 -30,6 Z', shade) +
        line('M-16,-14 C-8,-18 4,-18 12,-15', light, 3))

def streak(x, y, w, fill, opacity, flat=0.06):
    """A long flat mark on the ground or on water."""
    t = w * flat
    return path(f'M{n(x-w)},{n(y)} C{n(x-w/2)},{n(y-t)} {n(x+w/2)},{n(y-t*0.9)} {n(x+w)},{n(y+2)} C{n(x+w/2)},{n(y+t)} {n(x-w/2)},{n(y+t)} {n(x-w)},{n(y)} Z', fill, opacity)

# ---------- buildings

def stone_lamp(x, y, s, fill, shade, roof, roof_shade, flame, glow=None):
    """A small roofed lamp on a pillar. `glow` names a gradient for the light around it."""
    return place(x, y, s, (circle(0, -82, 84, glow) if glow else '') +
        path('M-34,0 L34,0 L28,-16 L-28,-16 Z M-11,-16 L11,-16 L9,-66 L-9,-66 Z M-25,-66 L25,-66 L22,-100 L-22,-100 Z', fill) +
        path('M4,0 L34,0 L28,-16 L11,-16 L9,-66 L3,-66 L3,-16 Z M14,-66 L25,-66 L22,-100 L14,-100 Z', shade) +
        path('M-12,-72 L12,-72 L12,-94 L-12,-94 Z', flame) +
        path('M-44,-96 C-26,-102 -12,-114 -5,-128 L5,-128 C12,-114 26,-102 44,-96 C28,-92 -28,-92 -44,-96 Z', roof) +
        path('M0,-128 L5,-128 C12,-114 26,-102 44,-96 C30,-93 14,-92 6,-92 C10,-104 6,-118 0,-128 Z', roof_shade))

def gate(x, y, s, fill, shade, sign):
    """A red gate under a tiled roof, with a round seal on its sign."""
    return place(x, y, s,
        path('M-96,0 L-92,-170 L-72,-170 L-72,0 Z M72,0 L72,-170 L92,-170 L96,0 Z', fill) +
        path('M-80,0 L-78,-170 L-72,-170 L-72,0 Z M84,0 L84,-170 L92,-170 L96,0 Z', shade) +
        path('M-106,0 L-62,0 L-66,-16 L-102,-16 Z M62,0 L106,0 L102,-16 L66,-16 Z', '#8C9BBC') +
        path('M-84,-128 L84,-128 L84,-116 L-84,-116 Z M-100,-176 L100,-176 L100,-150 L-100,-150 Z', fill) +
        path('M-100,-160 L100,-160 L100,-150 L-100,-150 Z', shade) +
        path('M-26,-154 L26,-154 L26,-112 L-26,-112 Z', sign) +
        f'<circle cx="0" cy="-133" r="12" fill="none" stroke="{shade}" stroke-width="4"/>\n' + circle(0, -133, 4, shade) +
        path('M-150,-178 C-110,-184 -84,-200 -70,-222 L70,-222 C84,-200 110,-184 150,-178 C110,-168 -110,-168 -150,-178 Z', '#55648F') +
        path('M10,-222 L70,-222 C84,-200 110,-184 150,-178 C120,-170 70,-170 30,-171 C36,-190 28,-208 10,-222 Z', '#3E4A76') +
        path('M-82,-230 C-40,-222 40,-222 82,-230 L78,-216 C40,-212 -40,-212 -78,-216 Z', '#7A8AB4') +
        line('M-120,-181 C-98,-188 -82,-200 -72,-212 M-60,-176 C-50,-190 -46,-202 -44,-214 M-10,-175 L-10,-214', '#8FA0C8', 3.5))

def bare_tree(x, y, height, fill, shade, seed, flip=False, moss=None, lean=0):
    """A leafless tree with crooked branches; each seed gives another one. `moss` hangs down from it."""
    r = random.Random(seed)
    limbs, dark, hanging = [], [], []
    def limb(ax, ay, angle, length, thick, depth):
        # A tapered piece that bends on its way; the next ones begin inside it, so there is no gap.
        bend = r.uniform(-16, 16)
        mx, my = ax + length*0.5*math.sin(math.radians(angle)), ay - length*0.5*math.cos(math.radians(angle))
        end = angle + bend
        bx, by = mx + length*0.5*math.sin(math.radians(end)), my - length*0.5*math.cos(math.radians(end))
        thin = thick * (0.62 if depth else 0.18)
        px, py = math.cos(math.radians(angle)), math.sin(math.radians(angle))
        qx, qy = math.cos(math.radians(end)), math.sin(math.radians(end))
        side = lambda k: f'{n(ax+px*thick*k)},{n(ay+py*thick*k)} Q{n(mx+px*thick*0.8*k)},{n(my+py*thick*0.8*k)} {n(bx+qx*thin*k)},{n(by+qy*thin*k)}'
        back = f'L{n(bx+qx*thin/2)},{n(by+qy*thin/2)} Q{n(mx+px*thick*0.4)},{n(my+py*thick*0.4)} {n(ax+px*thick/2)},{n(ay+py*thick/2)} Z'
        limbs.append(f'M{side(-0.5)} {back}')
        if thick > 7: dark.append(f'M{side(0.12)} {back}')
        if moss and depth in (1, 2) and r.random() < 0.42:
            long = r.uniform(24, 60)
            hanging.append(' '.join(f'M{n(bx+dx)},{n(by)} C{n(bx+dx+4)},{n(by+long*k*0.4)} {n(bx+dx-4)},{n(by+long*k*0.7)} {n(bx+dx)},{n(by+long*k)}' for dx, k in ((-8, 0.6), (0, 1), (7, 0.75))))
        if not depth: return
        spread = r.uniform(26, 44)
        for turn, k in [(-spread, r.uniform(0.6, 0.78)), (spread*r.uniform(0.7, 1.1), r.uniform(0.58, 0.75))] + ([(r.uniform(-8, 8), 0.7)] if depth > 2 else []):
            limb(bx, by, end*0.75 + turn, length*k, thin*(0.98 if k > 0.7 else 0.85), depth - 1)
    thick = height * 0.13
    limb(0, 0, lean, height*0.36, thick, 4)
    roots = f'M{n(-thick*1.3)},6 C{n(-thick*0.6)},0 {n(-thick*0.5)},-14 {n(-thick*0.4)},-30 L{n(thick*0.4)},-30 C{n(thick*0.5)},-14 {n(thick*0.7)},0 {n(thick*1.4)},6 Z'
    return place(x, y, 1, path(roots + ' ' + ' '.join(limbs), fill) + path(' '.join(dark), shade) + (line(' '.join(hanging), moss, 4) if moss else ''), flip)

def reeds(x, y, s, stalk, head, flip=False):
    """Cattails."""
    return place(x, y, s,
        line('M-14,4 C-18,-40 -20,-80 -32,-120 M0,4 C0,-50 4,-100 2,-150 M12,4 C16,-40 22,-76 36,-108', stalk, 4) +
        path('M-6,4 C-14,-30 -34,-60 -56,-76 C-40,-46 -24,-20 -18,4 Z M6,4 C10,-30 34,-56 58,-64 C40,-40 26,-16 20,4 Z', stalk) +
        line('M-29,-108 L-35,-130 M3,-132 L2,-164 M32,-98 L41,-118', head, 11), flip)

def bell(x, y, s, turn=0, ink=None):
    """The great bell of the mountain; it hangs from (x, y). `ink` draws its outline."""
    edge = 'M-66,66 C-66,26 -38,8 0,8 C38,8 66,26 66,66 C66,118 70,156 84,190 L90,190 C94,198 94,204 90,210 L-90,210 C-94,204 -94,198 -90,190 L-84,190 C-70,156 -66,118 -66,66 Z'
    studs = ''.join(circle(px, py, 7, '#E9C77E') + circle(px+1.5, py+1.5, 5, '#B98A45') for py in (88, 112) for px in (-46, -16, 16, 46))
    return place(x, y, s,
        line('M-14,12 C-22,-22 22,-22 14,12', '#7A5228', 13) + line('M-14,10 C-20,-18 20,-18 14,10', '#D8A550', 6) +
        path('M-66,66 C-66,26 -38,8 0,8 C38,8 66,26 66,66 C66,120 70,160 86,196 L-86,196 C-70,160 -66,120 -66,66 Z', '#C08D43') +
        path('M22,11 C50,18 66,36 66,66 C66,120 70,160 86,196 L30,196 C40,140 40,70 22,11 Z', '#8E6230') +
        path('M-52,60 C-50,36 -36,24 -18,20 C-32,40 -40,110 -52,180 L-64,180 C-54,130 -54,90 -52,60 Z', '#E6BE74') +
        line('M-65,74 C-30,82 30,82 65,74 M-66,126 C-30,134 30,134 67,126', '#6E4A24', 4) + studs +
        path('M-22,142 C-22,130 22,130 22,142 C24,164 -24,164 -22,142 Z', '#E6BE74') + path('M-12,146 C-12,140 12,140 12,146 C12,157 -12,157 -12,146 Z', '#A87838') +
        path('M-90,190 L90,190 C94,198 94,204 90,210 L-90,210 C-94,204 -94,198 -90,190 Z', '#D8A550') + path('M24,190 L90,190 C94,198 94,204 90,210 L20,210 Z', '#99692F') + (line(edge, ink, 4.5) if ink else ''), turn=turn)

def lantern(x, y, s, glow):
    """A paper lantern that floats; `glow` names a gradient."""
    return place(x, y, s, circle(0, 0, 84, glow) +
        path('M-20,-26 L20,-26 C30,-10 30,14 18,30 L-18,30 C-30,14 -30,-10 -20,-26 Z', '#F08A3E') + path('M-11,-26 L9,-26 C14,-10 14,14 8,30 L-10,30 C-17,14 -17,-10 -11,-26 Z', '#FFD98A') +
        path('M-14,-32 L14,-32 L14,-25 L-14,-25 Z M-12,29 L12,29 L12,35 L-12,35 Z', '#6B3322') + line('M0,35 L0,52', '#D8523A', 3))

def roof(width, y, high, fill, shade, light, lift=14, ink=None):
    """A tiled roof whose eaves lie at y and curve up; `ink` draws its outline."""
    w, t = width/2, width*0.3
    edge = (f'M{n(-w)},{y-lift} C{n(-w*0.72)},{y-4} {n(-t*1.2)},{n(y-high*0.5)} {n(-t)},{y-high} L{n(t)},{y-high} '
            f'C{n(t*1.2)},{n(y-high*0.5)} {n(w*0.72)},{y-4} {n(w)},{y-lift} C{n(w*0.7)},{y+8} {n(-w*0.7)},{y+8} {n(-w)},{y-lift} Z')
    out = path(edge, fill) + path(f'M{n(t*0.2)},{y-high} L{n(t)},{y-high} C{n(t*1.2)},{n(y-high*0.5)} {n(w*0.72)},{y-4} {n(w)},{y-lift} '
                                  f'C{n(w*0.7)},{y+7} {n(w*0.5)},{y+6} {n(t*0.6)},{y+5} C{n(t*0.7)},{n(y-high*0.4)} {n(t*0.5)},{n(y-high*0.7)} {n(t*0.2)},{y-high} Z', shade)
    out += line(f'M{n(-w*0.86)},{y-lift+3} C{n(-w*0.66)},{n(y-6)} {n(-t*1.15)},{n(y-high*0.5)} {n(-t*0.9)},{n(y-high+5)} M{n(-t*0.5)},{y-6} L{n(-t*0.42)},{n(y-high+8)}', light, 3)
    return out + (line(edge, ink, 5) if ink else '')

# ---------- what lies on the field: several small drawings side by side in one picture, each around its own middle

def strip(path, width, height, pieces, *gradients):
    picture(path, width * len(pieces), height, gradients, ''.join(place(width*(i + 0.5), height/2, 1, piece) for i, piece in enumerate(pieces)))

def blob(w, h, seed, x=0, y=0, rough=0.16):
    """The outline of a puddle, a lawn, a scorched place."""
    r = random.Random(seed); count = 11
    p = []
    for i in range(count):
        a, k = 2*math.pi*i/count, r.uniform(1 - rough, 1 + rough) / (1 + rough)
        p.append((x + w/2*k*math.cos(a), y + h/2*k*math.sin(a)))
    out = f'M{n(p[0][0])},{n(p[0][1])}'
    for i in range(count):
        a, b, c, d = p[i-1], p[i], p[(i+1) % count], p[(i+2) % count]
        out += f' C{n(b[0]+(c[0]-a[0])/6)},{n(b[1]+(c[1]-a[1])/6)} {n(c[0]-(d[0]-b[0])/6)},{n(c[1]-(d[1]-b[1])/6)} {n(c[0])},{n(c[1])}'
    return out + ' Z'

def patch(w, h, seed, fill, light=None, edge=None, drop=7):
    """A place of another colour: two shapes that run into each other, with a lower edge and a lighter middle."""
    r = random.Random(seed); way = r.choice((-1, 1))
    parts = [(w*0.72, h*0.8, seed, -way*w*0.13, -h*0.08), (w*0.56, h*0.72, seed+50, way*w*0.21, h*0.11)]
    out = ''.join(path(blob(a, b, k, x, y + drop), edge) for a, b, k, x, y in parts) if edge else ''
    out += ''.join(path(blob(a, b, k, x, y), fill) for a, b, k, x, y in parts)
    return out + (path(blob(w*0.42, h*0.38, seed+1, -way*w*0.14, -h*0.12, 0.07), light) if light else '')

def lawn(w, h, seed, edge, fill, light, dark, blades):
    """A patch with grass in it."""
    r = random.Random(seed)
    spots = sorted((r.uniform(0.2, 0.7) * h/2 * math.sin(a), r.uniform(0.4, 0.72) * w/2 * math.cos(a)) for a in (2*math.pi*i/9 for i in range(9)))
    return patch(w, h, seed, fill, light, edge) + ''.join(tuft(x, y+8, r.uniform(0.5, 0.85), dark, blades) for y, x in spots)

def pebbles(seed, fill, shade, light):
    r = random.Random(seed)
    return ''.join(stone(x, y, r.uniform(0.3, 0.6), fill, shade, light) for x, y in ((-30, -4), (8, 6), (34, -8)) if r.random() < 0.85)
