"""Old vault: shelves and heaps under dark arches, closed by a stone coin that rolls in a groove; dust in the light, glints."""
import random
from shapes import *

GOLD, GOLD_SHADE, GOLD_LIGHT = '#C9A45F', '#9C7844', '#EFD9A0'
WALL, WALL_SHADE, WALL_LIGHT = '#7A5E50', '#5C4542', '#A5866B'

def coin(x, y, r, turn=0, flat=0.45):
    """Lies on the ground: a disc with a square hole."""
    return (f'<g transform="translate({n(x)} {n(y)}) rotate({n(turn)}) scale({r/20:.2f} {r/20*flat:.2f})">\n' + circle(0, 7, 20, GOLD_SHADE) + circle(0, 0, 20, GOLD) +
            f'<circle cx="0" cy="0" r="15" fill="none" stroke="{GOLD_LIGHT}" stroke-width="3"/>\n' + path('M-5,-5 L5,-5 L5,5 L-5,5 Z', '#6B4E3A') + '</g>\n')

def heap(x, y, w, h, seed):
    """Coins that somebody poured out."""
    r = random.Random(seed); k = lambda: r.uniform(-0.04, 0.04)
    top = [(-0.5, 0), (-0.36, 0.22+k()), (-0.22, 0.55+k()), (-0.08, 0.9), (0.02, 1), (0.13, 0.88+k()), (0.26, 0.5+k()), (0.38, 0.2+k()), (0.5, 0)]
    p = [(x + a*w, y - b*h) for a, b in top]
    out = path(smooth(p) + ' Z', GOLD) + path(smooth(p[4:]) + f' L{n(x+0.1*w)},{n(y)} L{n(x+0.16*w)},{n(y-0.3*h)} L{n(x+0.04*w)},{n(y-0.6*h)} Z', GOLD_SHADE)
    marks = ''
    for i in range(int(w/9)):
        a = r.uniform(-0.42, 0.42); b = r.uniform(0.06, 0.86) * max(0.05, 1 - abs(a)*2.1); marks += f'M{n(x+a*w-9)},{n(y-b*h)} Q{n(x+a*w)},{n(y-b*h-7)} {n(x+a*w+9)},{n(y-b*h)} '
    out += line(marks, GOLD_LIGHT, 3, 0.7)
    for a, b in ((-0.3, 0.38), (0.06, 1.0), (0.24, 0.58)): out += coin(x+a*w, y-b*h, 15, r.uniform(-30, 30), 0.6)
    return out

def chest(x, y, s, flip=False):
    """Open, and fuller than it can be."""
    return place(x, y, s,
        path('M-66,-58 C-74,-96 -62,-116 -40,-122 L52,-122 C34,-112 26,-90 34,-58 Z', '#5E3E36') + path('M-52,-62 C-58,-90 -48,-106 -32,-110 L34,-110 C22,-100 18,-84 22,-62 Z', '#43302F') +
        path('M-60,-50 C-40,-86 -20,-74 -4,-88 C12,-78 30,-82 58,-50 Z', GOLD) + line('M-38,-62 Q-30,-70 -22,-62 M-8,-72 Q0,-80 8,-72 M16,-60 Q24,-68 32,-60', GOLD_LIGHT, 4) +
        path('M-66,0 L-70,-54 L66,-54 L62,0 Z', '#8A5C44') + path('M22,0 L24,-54 L66,-54 L62,0 Z', '#6B4539') + line('M-69,-44 L65,-44 M-67,-12 L63,-12', GOLD_SHADE, 7) +
        path('M-14,-58 L14,-58 L12,-30 L-12,-30 Z', GOLD) + circle(0, -44, 5, '#4A332F'), flip)

def jar(x, y, s, fill, shade, light, lid='#B98A6A'):
    return place(x, y, s,
        path('M-22,0 C-50,-30 -46,-78 -16,-92 L16,-92 C46,-78 50,-30 22,0 Z', fill) + path('M4,0 C26,-30 24,-76 4,-92 L16,-92 C46,-78 50,-30 22,0 Z', shade) +
        path('M-22,-90 C-20,-108 20,-108 22,-90 Z', lid) + line('M-28,-34 C-34,-54 -28,-72 -18,-80', light, 5) + line('M-40,-52 C-20,-44 20,-44 40,-52', light, 4, 0.6))

def toad(x, y, s, flip=False):
    """The bronze toad with three legs that keeps the accounts, a coin in his mouth."""
    return place(x, y, s,
        path('M-92,0 L92,0 L84,-22 L-84,-22 Z', WALL_LIGHT) + path('M20,0 L92,0 L84,-22 L24,-22 Z', WALL) +
        path('M-78,-20 C-96,-70 -64,-116 -26,-130 C-28,-152 -2,-160 8,-142 C22,-160 48,-150 44,-128 C74,-118 88,-96 84,-78 C74,-62 52,-58 40,-60 C60,-44 66,-30 62,-20 Z', '#9A8058') +
        path('M84,-78 C74,-62 52,-58 40,-60 C60,-44 66,-30 62,-20 L14,-20 C24,-44 6,-66 -14,-72 C16,-70 60,-72 84,-78 Z', '#756048') +
        path('M-78,-20 C-86,-44 -60,-62 -36,-52 C-18,-44 -14,-28 -22,-20 Z', '#B39867') + line('M-66,-78 C-60,-98 -44,-112 -28,-118 M-70,-34 C-64,-46 -50,-50 -40,-46', '#D9C28E', 5) +
        circle(-6, -138, 8, '#D9C28E') + circle(28, -134, 9, '#D9C28E') + circle(-4, -138, 4, '#43302F') + circle(30, -134, 4.5, '#43302F') +
        ''.join(circle(a, b, 6, '#C7AD78') for a, b in ((-46, -92), (-26, -78), (-58, -62), (-8, -96))) + line('M6,-92 C36,-84 66,-86 84,-80', '#5C4838', 5) +
        circle(72, -70, 21, GOLD_SHADE) + circle(70, -72, 20, GOLD) + path('M64,-78 L76,-78 L76,-66 L64,-66 Z', '#6B4E3A'), flip)

def door(x, y, s):
    """A stone coin twice as high as a man, rolled half aside; behind it is light."""
    marks = ''.join(path(f'M-14,-146 L14,-146 L10,-108 L-10,-108 Z M-26,-134 L26,-134 L26,-126 L-26,-126 Z', WALL_SHADE).replace('<path', f'<path transform="rotate({a})"') for a in (0, 90, 180, 270))
    return place(x, y, s,
        path('M-190,0 L-190,-210 C-180,-400 180,-400 190,-210 L190,0 Z', WALL_LIGHT) + path('M-150,0 L-150,-206 C-142,-350 142,-350 150,-206 L150,0 Z', 'url(#beyond)') +
        path('M-150,0 L-150,-206 C-142,-350 142,-350 150,-206 L128,-200 C110,-318 -116,-318 -126,-200 L-126,0 Z', WALL_SHADE) +
        place(112, -178, 1, circle(8, 6, 178, '#4E3B3A') + circle(0, 0, 176, '#9C8672') + path('M40,-171 C130,-150 176,-80 176,0 C176,96 98,176 0,176 C80,140 130,80 128,0 C126,-70 100,-130 40,-171 Z', '#7B6759') +
              '<circle cx="0" cy="0" r="156" fill="none" stroke="#5E4B45" stroke-width="6"/>\n' + line('M-150,-60 C-128,-112 -84,-146 -30,-158', '#D8C2A2', 7) +
              path('M-52,-52 L52,-52 L52,52 L-52,52 Z', '#4A3836') + path('M-40,-40 L40,-40 L40,40 L-40,40 Z', 'url(#beyond)') + marks) +
        path('M-210,0 L330,0 L330,-14 L-210,-14 Z', WALL_SHADE) + path('M-210,0 L330,0 L330,-5 L-210,-5 Z', WALL_LIGHT))

def pillar(x, foot, top, w):
    return (path(f'M{n(x-w/2)},{foot} L{n(x-w*0.44)},{top} L{n(x+w*0.44)},{top} L{n(x+w/2)},{foot} Z', WALL) + path(f'M{n(x+w*0.1)},{foot} L{n(x+w*0.1)},{top} L{n(x+w*0.44)},{top} L{n(x+w/2)},{foot} Z', WALL_SHADE) +
            line(f'M{n(x-w*0.34)},{foot-40} L{n(x-w*0.3)},{top}', WALL_LIGHT, 5) +
            path(f'M{n(x-w*0.72)},{foot} L{n(x+w*0.72)},{foot} L{n(x+w*0.6)},{foot-34} L{n(x-w*0.6)},{foot-34} Z', WALL_LIGHT) + path(f'M{n(x+w*0.1)},{foot} L{n(x+w*0.72)},{foot} L{n(x+w*0.6)},{foot-34} L{n(x+w*0.1)},{foot-34} Z', WALL))

def shelf(x, y, s, seed):
    """Three boards with what nobody has counted for a hundred years."""
    r = random.Random(seed); out = path('M-150,0 L-150,-300 L150,-300 L150,0 Z', '#4B3836')
    for row in range(3):
        foot, at = -8 - row*98, -126
        while at < 126:
            kind, k = r.choice('jjbsc'), r.uniform(0.42, 0.62)
            if kind == 'j': out += jar(at, foot, k, *r.choice([('#8FA39A', '#6B7F7C', '#C9D8C8'), ('#B07A5E', '#875849', '#DCAE8C'), ('#A8A08E', '#81786E', '#D8D0B8')])); at += 62
            elif kind == 'b': out += path(f'M{at-24},{foot} L{at-24},{foot-34} L{at+26},{foot-34} L{at+26},{foot} Z', '#8A5C44') + line(f'M{at-22},{foot-17} L{at+24},{foot-17}', GOLD_SHADE, 5); at += 60
            elif kind == 's': out += ''.join(circle(at+a, foot-11-b, 11, '#D8C6A4') + circle(at+a, foot-11-b, 4, '#A08462') for a, b in ((-12, 0), (12, 0), (0, 19))); at += 56
            else: out += path(f'M{at-20},{foot} L{at-20},{foot-52} L{at-2},{foot-52} L{at-2},{foot} Z M{at+4},{foot} L{at+4},{foot-30} L{at+22},{foot-30} L{at+22},{foot} Z', GOLD) + line(f'M{at-20},{foot-12} L{at-2},{foot-12} M{at-20},{foot-25} L{at-2},{foot-25} M{at-20},{foot-38} L{at-2},{foot-38} M{at+4},{foot-15} L{at+22},{foot-15}', GOLD_SHADE, 3); at += 54
        out += path(f'M-156,{foot} L156,{foot} L156,{foot+10} L-156,{foot+10} Z', '#8A6650')
    return place(x, y, s, out + path('M-160,0 L-160,-310 L-146,-310 L-146,0 Z M146,0 L146,-310 L160,-310 L160,0 Z M-166,-318 L166,-318 L166,-304 L-166,-304 Z', '#7A5848'))

def lamp(x, y, s):
    """Hangs on its chain."""
    return place(x, y, s, line('M0,-400 L0,-44', '#3F2F30', 5) + circle(0, 0, 130, 'url(#lamp)') + path('M-30,-30 L30,-30 L40,26 L-40,26 Z', '#F3D592') + path('M-10,-30 L10,-30 L14,26 L-14,26 Z', '#FFF1C4') +
        path('M-42,-30 C-20,-36 -10,-44 0,-54 C10,-44 20,-36 42,-30 Z M-44,24 L44,24 L36,36 L-36,36 Z', '#5C4138') + line('M-30,-30 L-40,26 M30,-30 L40,26 M-11,-30 L-14,26 M11,-30 L14,26', '#5C4138', 5))

def draw():
    r = random.Random(61)
    bricks = ''.join(rect(x + row % 2 * 70, 20 + row*42, 132, 34, r.choice(['#4A363A', '#443238', '#503B3D'])) for row in range(8) for x in range(-60, 1080, 140) if r.random() < 0.3)
    picture('maps/vault/sky', 1080, 960,
        [linear('wall', (0, '#35272D'), (0.45, '#5A4240'), (0.85, '#94705A'), (1, '#94705A')), radial('hole', (0, '#FFFBE8'), (0.7, '#FFF0C4'), (1, '#F6D590'))],
        rect(0, 0, 1080, 960, 'url(#wall)') + bricks +
        path('M396,118 C396,84 724,84 724,118 C724,154 396,154 396,118 Z', '#2C2027') + path('M420,118 C420,94 700,94 700,118 C700,144 420,144 420,118 Z', 'url(#hole)'))

    picture('maps/vault/beam', 1080, 960, [linear('beam', (0, '#FFE9B4', 0.5), (0.6, '#F6D08E', 0.16), (1, '#F6D08E', 0))],
        path('M420,118 L700,118 L940,960 L240,960 Z', 'url(#beam)') + path('M500,118 L640,118 L760,960 L430,960 Z', 'url(#beam)', 0.7), soft=True)

    width = 1620 # arches, and shelves in their shade
    arches = rect(0, 8, width, 512, '#6B5049')
    for i in range(3):
        x = 270 + i*540
        arches += path(f'M{x-230},520 L{x-230},190 C{x-220},20 {x+220},20 {x+230},190 L{x+230},520 Z', '#473437') + shelf(x - 78, 500, 0.82, 3+i) + (jar(x+120, 500, 1.25, '#8B7A6C', '#6C5D57', '#BCA88C') if i % 2 else heap(x+110, 500, 190, 100, 7))
    for i in range(3):
        x = i*540
        arches += wrapped(width, x, 60, lambda at: pillar(at, 510, 0, 64))
        arches += line(f'M{x+40},190 C{x+50},20 {x+490},20 {x+500},190', WALL, 20) + line(f'M{x+48},176 C{x+62},36 {x+478},36 {x+492},176', WALL_LIGHT, 4, 0.7)
    arches += rect(0, 0, width, 14, WALL_LIGHT) + rect(0, 14, width, 12, WALL_SHADE) + ''.join(circle(x, 44, 7, WALL_LIGHT) for x in range(45, width, 90))
    picture('maps/vault/arches', width, 520, [linear('mist', (0, '#A8805E', 0), (1, '#A8805E', 0.75))], arches + rect(0, 240, width, 280, 'url(#mist)'))

    width = 2160
    near = below([(x, 500) for x in range(0, width+1, 180)], 580, '#8F7461') + door(420, 516, 0.94)
    near += heap(1080, 512, 420, 170, 1) + heap(1290, 514, 300, 104, 2) + chest(960, 516, 1.05) + toad(1620, 516, 1.25, True) + heap(1810, 514, 260, 120, 3) + jar(1392, 514, 1.05, '#8FA39A', '#6B7F7C', '#D3E0D0') + jar(1462, 516, 0.75, '#B07A5E', '#875849', '#DCAE8C')
    near += chest(1960, 516, 0.9, True) + jar(40, 514, 1.2, '#8FA39A', '#6B7F7C', '#D3E0D0') + jar(2100, 516, 0.9, '#A8A08E', '#81786E', '#D8D0B8') + heap(150, 514, 180, 74, 5) + lamp(840, 240, 0.9) + lamp(1480, 200, 0.8) + lamp(2040, 260, 0.9)
    near += ''.join(coin(r.uniform(60, width-60), r.uniform(512, 530), r.uniform(9, 14)) for i in range(34))
    picture('maps/vault/near', width, 580, [linear('beyond', (0, '#FFF2C8'), (1, '#F3CC86')), radial('lamp', (0, '#FFDF9A', 0.6), (1, '#F6B860', 0))], near)

    width = 1440
    # Plates laid corner to corner: the field is five rows high, so that it can go on above and below.
    ground = rect(0, 0, width, 660, '#B49A7E')
    for row in range(-1, 6):
        for i in range(9):
            x, y = i*180, 70 + row*100
            if r.random() < 0.42: ground += wrapped(width, x, 90, lambda at: path(f'M{at-90},{y+50} L{at},{y} L{at+90},{y+50} L{at},{y+100} Z', r.choice(['#BCA388', '#AD9378']))) if 0 <= y <= 470 else ''
    slopes = ''.join(f'M{x},70 L{x+900},570 M{x},570 L{x+900},70 ' for x in range(-900, width, 180))
    ground += line(slopes, '#A1876D', 3) + rect(0, 0, width, 58, '#A08670') + rect(0, 52, width, 8, '#8B7260') + rect(0, 580, width, 60, '#B49A7E')
    ground += rect(0, 636, width, 14, '#D3BC9C') + rect(0, 650, width, 64, 'url(#edge)') + rect(0, 714, width, 10, '#4E3B3A') + rect(0, 724, width, 396, 'url(#deep)')
    ground += ''.join(line(f'M{x},696 L{x},670 L{x+66},670 L{x+66},692 L{x+22},692 L{x+22},682 L{x+46},682', '#8F7560', 5) for x in range(15, width, 96))
    for i, (y, fill, shade, light) in enumerate([(780, '#A98550', '#866640', '#D0AE70'), (920, '#B8945A', '#916F46', '#DFC184'), (1030, GOLD, GOLD_SHADE, GOLD_LIGHT)]): # the part of the hoard that has slid down
        edge = rolling(width, y, (16, 2+i, i), (9, 5, 2*i)); ground += below(edge, 1120, fill)
        marks = ''.join(f'M{n(x-13)},{n(b)} Q{n(x)},{n(b-10)} {n(x+13)},{n(b)} ' for x, b in ((r.uniform(20, width-20), r.uniform(y+40, min(1110, y+130))) for k in range(70)))
        ground += line(marks, light, 3.5, 0.8) + line(''.join(f'M{n(x-13)},{n(b)} Q{n(x)},{n(b+9)} {n(x+13)},{n(b)} ' for x, b in ((r.uniform(20, width-20), r.uniform(y+40, min(1110, y+130))) for k in range(36))), shade, 3.5, 0.8)
    picture('maps/vault/ground', width, 1120, [linear('edge', (0, '#A48A70'), (1, '#7E6555')), linear('deep', (0, '#3F2F32'), (1, '#5B4438'))], ground)

    # What lies on the field: the mint's sign let into the floor, carpets, a spill of coins.
    seal = '<g transform="scale(1 0.42)">' + ''.join(f'<circle cx="0" cy="0" r="{a}" fill="none" stroke="{c}" stroke-width="{w}"/>\n' for a, c, w in [(250, '#C7AC80', 16), (222, '#A1876D', 5), (120, '#C7AC80', 10)]) + \
        path('M-62,-62 L62,-62 L62,62 L-62,62 Z', '#A38A70') + ''.join(f'<path transform="rotate({a})" d="M-22,-204 L22,-204 L22,-190 L7,-190 L7,-146 L-7,-146 L-7,-190 L-22,-190 Z" fill="#C7AC80"/>\n' for a in (0, 90, 180, 270)) + '</g>\n'
    rug = path('M-236,-56 L228,-66 L246,54 L-246,66 Z', '#7F9088') + path('M-218,-44 L212,-53 L228,43 L-228,53 Z', '#94A59A') + path('M-196,-32 L192,-40 L205,31 L-205,40 Z', '#869890') + ''.join(path(f'M{x},0 L{x+24},-15 L{x+48},0 L{x+24},15 Z', '#C7B690') for x in range(-170, 150, 70)) + line(' '.join(f'M-246,{y} L-262,{y+3} M246,{y-6} L262,{y-5}' for y in range(-50, 66, 12)), '#C7B690', 4)
    def spill(seed, w, h, count):
        q = random.Random(seed)
        return patch(w, h, seed, '#A88E72') + ''.join(coin(x, y, q.uniform(10, 15), q.uniform(-25, 25)) for y, x in sorted((q.gauss(0, h*0.17), q.gauss(0, w*0.2)) for i in range(count)))
    cracked = patch(560, 170, 8, '#A88E74') + line('M-190,10 L-120,-24 L-60,6 L10,-20 L80,14 L170,-10 M-60,6 L-40,50 M80,14 L110,52 M10,-20 L0,-56', '#8F765F', 5)
    strip('maps/vault/patches', 640, 260, [seal, spill(3, 500, 170, 22), rug, cracked, spill(9, 380, 140, 12)])
    few = lambda seed, count: ''.join(coin(x, y, q.uniform(11, 15), q.uniform(-25, 25)) for q in [random.Random(seed)] for y, x in sorted((q.uniform(-28, 28), q.uniform(-48, 48)) for i in range(count)))
    stack = lambda x, y, c: ''.join(coin(x + (i % 3 - 1)*1.5, y - i*8, 17) for i in range(c))
    ingot = path('M-44,22 L-26,-8 L32,-8 L46,22 Z', GOLD) + path('M-26,-8 L32,-8 L24,-20 L-18,-20 Z', GOLD_LIGHT) + path('M14,22 L12,-8 L32,-8 L46,22 Z', GOLD_SHADE)
    scroll = path('M-50,6 L38,-18 L46,6 L-42,30 Z', '#DCCBA8') + path('M-46,18 L42,-6 L46,6 L-42,30 Z', '#B9A380') + circle(-46, 18, 12, '#C9B48E') + circle(-46, 18, 5, '#8F765F') + line('M-4,-5 L4,19', '#A8604E', 7)
    broken = path('M-52,24 C-62,0 -40,-24 -14,-22 L-4,-6 L8,-18 L22,0 L16,24 Z', '#8FA39A') + path('M-14,-22 L-4,-6 L8,-18 L22,0 L16,24 L-8,24 C2,6 -4,-12 -14,-22 Z', '#6B7F7C') + path('M34,24 L42,6 L58,20 Z', '#8FA39A') + coin(30, 2, 11) + coin(44, -8, 10)
    pearls = ''.join(circle(44*math.cos(a)*(1+0.1*math.sin(3*a)), 20*math.sin(a), 6, '#EDE6D8') + circle(44*math.cos(a)*(1+0.1*math.sin(3*a))+1.5, 20*math.sin(a)+2, 3.5, '#C7BBB0') for a in (i*math.pi/9 for i in range(16)))
    strip('maps/vault/props', 150, 110, [few(1, 4), few(2, 6), few(3, 3), stack(-20, 24, 4) + stack(20, 30, 2), stack(0, 28, 6), ingot, scroll, broken, pearls, few(8, 5)])

    width = 2160
    front = ''.join(heap(x, 236, w, h, 20+i) for i, (x, w, h) in enumerate([(210, 380, 120), (560, 260, 70), (1010, 430, 140), (1480, 300, 90), (1860, 400, 120)])) + chest(760, 232, 1.3) + jar(1290, 230, 1.1, '#8FA39A', '#6B7F7C', '#D3E0D0')
    front += below(rolling(width, 218, (7, 5), (4, 11, 1)), 240, '#A98550')
    picture('maps/vault/front', width, 240, [], front)

    picture('maps/vault/glint', 48, 48, [radial('shine', (0, '#FFFFF0'), (0.3, '#FFE9A8', 0.5), (1, '#FFD070', 0))], circle(24, 24, 22, 'url(#shine)') + path('M24,2 C25,18 30,23 46,24 C30,25 25,30 24,46 C23,30 18,25 2,24 C18,23 23,18 24,2 Z', '#FFFBE4'))
    picture('maps/vault/dust', 16, 16, [radial('mote', (0, '#FFF0CC', 0.9), (1, '#FFE2A4', 0))], circle(8, 8, 8, 'url(#mote)'))
    write_map('vault', '#FFF1DC', '#3F2A22', [
        dict(picture='sky', y=0, speed=0),
        dict(picture='arches', y=340, speed=0.2),
        dict(picture='beam', y=0, speed=0, pulse=[0.75, 8], blend='add'),
        dict(picture='near', y=320, speed=0.55),
        dict(picture='glint', speed=0.55, count=14, band=[640, 850], size=[0.5, 1.1], move=[0, 0], blink=2.3, blend='add'),
        dict(picture='ground', y=830, speed=1),
        dict(picture='patches', pieces=5, cell=[720, 420], share=0.75, size=[0.8, 1.1]),
        dict(picture='props', pieces=10, cell=[250, 210], share=0.5, size=[0.7, 1]),
        dict(picture='dust', speed=0.8, count=36, band=[200, 1380], size=[0.4, 1.0], move=[7, -12], waver=[26, 6], blink=4.1, blend='add'),
        dict(picture='front', y=1400, speed=1.2, front=True),
        dict(picture='glint', speed=1.2, front=True, count=6, band=[1490, 1760], size=[0.4, 0.8], move=[0, 0], blink=2.7, blend='add')])
