"""The opening comic. Three pages without lettering; the words go on the paper below the panels, from y 1640 on."""
import random
from shapes import *
from cast import fighter

PAPER, INK = '#F1E7D0', '#22201E'
LEFT, TOP, RIGHT, FOOT = 36, 36, 1044, 1600

def page(number, gradients, body, gutter=None):
    """Covers what reaches out of the panels. A gutter is the two heights at which it meets the sides."""
    frame = path(f'M0,0 L1080,0 L1080,{TOP} L0,{TOP} Z M0,{FOOT} L1080,{FOOT} L1080,1920 L0,1920 Z M0,0 L{LEFT},0 L{LEFT},1920 L0,1920 Z M{RIGHT},0 L1080,0 L1080,1920 L{RIGHT},1920 Z', PAPER)
    frame += line(f'M{LEFT},{TOP} L{RIGHT},{TOP} L{RIGHT},{FOOT} L{LEFT},{FOOT} Z', INK, 8)
    frame += line(f'M{LEFT+16},{FOOT+280} L{RIGHT-16},{FOOT+280}', '#DCCDAA', 4)
    picture(f'pictures/comic/page{number}', 1080, 1920, gradients, body + frame)

def gutter(left, right):
    """The slanting strip of paper between two panels. What comes after it may reach over it."""
    return (path(f'M{LEFT-10},{left-13} L{RIGHT+10},{right-13} L{RIGHT+10},{right+13} L{LEFT-10},{left+13} Z', PAPER) +
            line(f'M{LEFT},{left-13} L{RIGHT},{right-13} M{LEFT},{left+13} L{RIGHT},{right+13}', INK, 8))

def bell_house(x, y, s, tilt=0):
    """The pavilion on the mountain, as large as a house."""
    wood, wood_shade, tile, tile_shade = '#8E4A48', '#6A3440', '#4C6B86', '#37506E'
    back = path('M-190,0 L-190,-236 L-166,-236 L-166,0 Z M166,0 L166,-236 L190,-236 L190,0 Z M-196,-250 L196,-250 L196,-224 L-196,-224 Z', wood)
    back += path('M-176,0 L-176,-236 L-166,-236 L-166,0 Z M178,0 L178,-236 L190,-236 L190,0 Z M-196,-234 L196,-234 L196,-224 L-196,-224 Z', wood_shade)
    top = path('M-330,-228 C-240,-250 -180,-300 -146,-364 L146,-364 C180,-300 240,-250 330,-228 C230,-212 -230,-212 -330,-228 Z', tile)
    top += path('M30,-364 L146,-364 C180,-300 240,-250 330,-228 C260,-215 160,-212 84,-212 C96,-270 70,-330 30,-364 Z', tile_shade)
    top += line('M-290,-234 C-220,-256 -168,-300 -136,-352 M-190,-224 C-150,-262 -120,-308 -100,-356 M-84,-218 C-66,-262 -54,-310 -50,-358', '#83A4BA', 5)
    top += path('M-170,-378 C-80,-366 80,-366 170,-378 L154,-348 C80,-342 -80,-342 -154,-348 Z', '#6D8CA5') + circle(0, -380, 16, '#E6BE74')
    steps = path('M-240,0 L240,0 L258,26 L-258,26 Z', '#A9B4C4') + path('M-262,26 L262,26 L284,54 L-284,54 Z', '#8E9BB0') + path('M-240,0 L240,0 L243,6 L-243,6 Z', '#D5DDE6')
    return place(x, y, s, steps + back + bell(0, -224, 0.98, tilt) + top)

def first():
    """For a thousand years the bell has sung the spirits to sleep."""
    r, needed, night = random.Random(71), {}, '#B3BEE0'
    out = rect(0, 0, 1080, 1620, 'url(#sky)') + ''.join(circle(r.uniform(40, 1040), r.uniform(40, 620), r.uniform(1.4, 3.6), '#FFF6DC', round(r.uniform(0.3, 0.9), 2)) for i in range(80))
    out += circle(540, 500, 620, 'url(#halo)') + circle(540, 430, 300, 'url(#moon)') + cloud(190, 300, 1.7, '#4A6390', 0.6) + cloud(910, 240, 1.4, '#4A6390', 0.6) + cloud(900, 600, 1.8, '#7C92B8', 0.5)
    for i, (x, w, h) in enumerate([(90, 360, 560), (1010, 340, 620), (250, 300, 360), (850, 320, 400)]): out += peak(x, w, h, 1150, 'url(#far)', 'url(#far_shade)', 170+i)
    out += path('M150,1200 C260,1130 300,960 330,860 C350,800 380,770 420,752 L670,752 C712,770 730,810 752,870 C790,980 830,1130 950,1200 Z', 'url(#rock)')
    out += path('M560,752 L670,752 C712,770 730,810 752,870 C790,980 830,1130 950,1200 L620,1200 C600,1060 640,960 590,880 C570,840 590,800 560,752 Z', 'url(#rock_shade)')
    out += path('M392,764 C420,744 470,738 545,738 C620,738 676,744 702,766 C716,790 690,800 668,786 C640,812 600,786 560,800 C520,812 480,784 448,800 C420,806 384,792 392,764 Z', '#5C93A2')
    out += bell_house(545, 742, 0.92)
    for k in range(5): # the song
        a = 150 + k*92; out += f'<ellipse cx="545" cy="640" rx="{a}" ry="{n(a*0.62)}" fill="none" stroke="#FFE3A0" stroke-width="{8-k}" stroke-opacity="{0.62-k*0.11:.2f}"/>\n'
    for x, y, s, flip in [(362, 872, 0.62, 0), (738, 896, 0.7, 1), (312, 1010, 0.6, 1)]: out += pine(x, y, s, '#3E6F86', '#2E5670', '#86B3BE', '#3B3F5E', flip)
    out += rect(0, 900, 1080, 300, 'url(#mist)')

    asleep = {'face': 'face_blink'}
    bed = lambda x, y, w, tone, low: path(f'M{x-w},{y+300} C{x-w},{y+40} {n(x-w*0.5)},{y} {x},{y} C{n(x+w*0.5)},{y} {x+w},{y+40} {x+w},{y+300} Z', tone) + line(f'M{n(x-w*0.62)},{y+26} C{n(x-w*0.3)},{y+4} {n(x+w*0.2)},{y} {n(x+w*0.4)},{y+10}', low, 5)
    dream = lambda x, y, s: circle(x, y, 13*s, '#E6F2FF', 0.55) + circle(x-4*s, y-4*s, 4*s, '#FFFFFF', 0.9)
    out += bed(170, 1150, 330, '#4F7390', '#8DB4C4') + bed(880, 1130, 360, '#4B6C8B', '#8DB4C4')
    out += fighter('enemies/snow_wolf', 190, 1180, 1.0, clip='death_01', time=0.9, light=night, gradients=needed) + dream(352, 1118, 1.3)
    out += fighter('enemies/bamboo_monkey', 930, 1168, 1.1, clip='death_01', time=0.5, flip=True, light=night, gradients=needed) + dream(822, 1062, 1.1)
    out += fighter('enemies/lantern_spirit', 700, 1230, 1.0, clip='death_01', time=0.6, light=night, swap={'head': 'head_dark'}, without=('glow',), gradients=needed)
    out += bed(560, 1300, 420, '#416484', '#7FA8BC')
    out += fighter('enemies/jar_brute', 470, 1400, 1.15, pose={'hips': [0, 40, 0], 'head': 14, 'hand': [60, -40, 60], 'hand_far': [70, -60], 'foot_near': [40, 0, -10], 'foot_far': [60, 0, -10]}, light=night, swap=asleep, gradients=needed) + dream(606, 1150, 1.5)
    out += path('M0,1420 C160,1350 330,1390 520,1400 C740,1412 900,1350 1080,1396 L1080,1620 L0,1620 Z', '#35557A') + line('M30,1412 C160,1356 330,1392 520,1402 C740,1414 900,1354 1060,1390', '#6E97B4', 5)
    out += fighter('enemies/fox_blade', 180, 1530, 1.45, pose={'hips': [0, 58, -6], 'chest': 26, 'head': 26, 'hand': [34, -30, 10], 'hand_far': [40, -40], 'foot_near': [40, 0, 0], 'foot_far': [52, 0, 0]}, wind=0, light=night, swap=asleep, gradients=needed) + dream(318, 1372, 1.3)
    out += fighter('enemies/mud_toad', 840, 1550, 1.25, light=night, swap=asleep, flip=True, gradients=needed) + dream(690, 1400, 1.7)
    for x, y, s in [(80, 1560, 1.5), (360, 1570, 1.7), (560, 1560, 1.4), (660, 1580, 1.8), (1000, 1566, 1.6)]: out += tuft(x, y, s, '#2A4768', '#5F8AA6')
    page(1, [linear('sky', (0, '#1C2450'), (0.3, '#2F4478'), (0.62, '#6F8DB4'), (0.8, '#A9BDD2')), radial('halo', (0, '#FFF0C4', 0.5), (0.5, '#FFF0C4', 0.2), (1, '#FFF0C4', 0)),
        radial('moon', (0, '#FFFBEA'), (0.8, '#FCEFC8'), (1, '#F6E0A6')), linear('far', (0, '#4C6896'), (1, '#A3B8D0')), linear('far_shade', (0, '#3F5986'), (1, '#98AECA')),
        linear('rock', (0, '#3D5A84'), (1, '#7F9CBD')), linear('rock_shade', (0, '#2B4570'), (1, '#6E8CB0')), linear('mist', (0, '#B4C6DC', 0), (0.8, '#B4C6DC', 0.6), (1, '#B4C6DC', 0.5)), *needed.values()], out)

def star(x, y, inner, outer, points, fill, seed):
    """Where something hits."""
    r = random.Random(seed)
    spike = [(x + d*math.cos(a), y + d*math.sin(a)) for i in range(points) for a, d in
             ((2*math.pi*i/points, outer*r.uniform(0.75, 1.15)), (2*math.pi*(i+0.5)/points, inner))]
    return path(polygon(spike), fill, stroke=INK, width=7)

def burst(x, y, inner, outer, count, fill, opacity, seed, above=None):
    """Rays that fly away from a point. `above` ends them at a gutter, the two heights at which that meets the sides."""
    r = random.Random(seed); out = ''
    inside = lambda p: above[0] + (above[1] - above[0]) * p[0]/1080 - p[1] # negative below the gutter
    for i in range(count):
        a = 2*math.pi*(i + r.uniform(-0.2, 0.2))/count; wide = r.uniform(0.25, 0.5)*math.pi/count; start = inner*r.uniform(0.9, 1.25)
        ray = [(x + start*math.cos(a), y + start*math.sin(a)), (x + outer*math.cos(a-wide), y + outer*math.sin(a-wide)), (x + outer*math.cos(a+wide), y + outer*math.sin(a+wide))]
        if above:
            cut = []
            for p, q in zip(ray, ray[1:] + ray[:1]):
                u, v = inside(p), inside(q)
                if u <= 0: cut.append(p)
                if u*v < 0: cut.append((p[0] + (q[0]-p[0])*u/(u-v), p[1] + (q[1]-p[1])*u/(u-v)))
            ray = cut
        if ray: out += polygon(ray) + ' '
    return path(out, fill, opacity)

def second():
    """Last night it rang at the wrong hour, and they all woke up."""
    r, needed, dusk = random.Random(72), {}, '#FFDCC8'
    out = rect(0, 0, 1080, 900, 'url(#alarm)') + burst(540, 330, 270, 1100, 26, '#FFC46A', 0.55, 1) + burst(540, 330, 330, 1100, 18, '#FFF0BE', 0.5, 2)
    out += f'<ellipse cx="540" cy="330" rx="330" ry="270" fill="none" stroke="#FFF3C8" stroke-width="10" stroke-opacity="0.8"/>\n<ellipse cx="540" cy="330" rx="420" ry="340" fill="none" stroke="#FFF3C8" stroke-width="7" stroke-opacity="0.5"/>\n'
    out += path('M36,36 L1044,36 L1044,92 L36,92 Z', '#5A2430') + path('M36,74 L1044,74 L1044,92 L36,92 Z', '#3E1824')
    out += line('M520,92 L486,150 M560,92 L512,146', INK, 16) + line('M520,92 L486,150 M560,92 L512,146', '#D8A550', 8)
    out += bell(500, 140, 2.05, -17, INK)
    beam = path('M-300,-34 L40,-34 C54,-34 54,34 40,34 L-300,34 Z', '#8A5A3C', stroke=INK, width=7) + path('M-300,6 L46,6 C46,24 44,34 40,34 L-300,34 Z', '#64402E') + path('M8,-35 L42,-35 C54,-30 54,30 42,35 L8,35 Z', '#56657A', stroke=INK, width=7) + line('M-220,-34 L-250,-150 M-120,-34 L-104,-160', INK, 9)
    out += place(318, 480, 1, beam, turn=-10)
    out += star(396, 466, 62, 150, 11, '#FFFDF0', 3) + star(396, 466, 30, 74, 11, '#FFD257', 5) + line('M820,190 L868,160 M850,270 L912,262 M846,352 L904,374 M300,140 L256,104 M250,220 L190,200', INK, 12) # it shakes

    left, right = 800, 690
    out += path(f'M0,{left} L1080,{right} L1080,1620 L0,1620 Z', 'url(#storm)') + burst(540, 1180, 300, 1300, 30, '#FFB25E', 0.28, 4, above=(left, right))
    out += below([(x, 1330 + 16*math.sin(x/90)) for x in range(0, 1081, 90)], 1620, '#5E3446') + below([(x, 1440 + 12*math.sin(x/70)) for x in range(0, 1081, 90)], 1620, '#4A2A3C')
    out += gutter(left, right)
    # They come towards us, the small ones in front; the largest reaches over the edge.
    crowd = [('enemies/lantern_spirit', 420, 1130, 1.6, 'attack_01', 0.4, 0), ('enemies/moon_moth', 880, 1110, 1.6, 'attack_01', 0.3, 1), ('enemies/temple_lion', 210, 1330, 1.65, 'attack_01', 0.5, 0),
             ('enemies/jar_brute', 730, 1420, 2.05, 'attack_01', 0.32, 1), ('enemies/torch_juggler', 950, 1500, 1.7, 'run', 0.2, 1), ('enemies/snow_wolf', 190, 1560, 1.6, 'run', 0.1, 0),
             ('enemies/fox_blade', 500, 1640, 2.3, 'attack_01', 0.16, 0), ('enemies/mud_toad', 840, 1650, 1.6, 'attack_01', 0.36, 1), ('enemies/bamboo_monkey', 90, 1680, 1.8, 'attack_01', 0.2, 0)]
    for folder, x, y, size, clip, time, flip in crowd: out += fighter(folder, x, y, size, clip=clip, time=time, flip=flip, light=dusk, gradients=needed)
    page(2, [linear('alarm', (0, '#8E2F38'), (0.6, '#D8603E'), (1, '#F2A052')), linear('storm', (0, '#4A2A52'), (0.55, '#A8504E'), (1, '#E08850')), *needed.values()], out)

def third():
    """Somebody has to put them back to bed. The hero happens to be passing."""
    r, needed = random.Random(73), {}
    out = rect(0, 0, 1080, 640, 'url(#dawn)') + circle(300, 330, 240, 'url(#sun)')
    for i, (x, w, h) in enumerate([(120, 330, 250), (880, 420, 330), (620, 300, 180)]): out += peak(x, w, h, 500, 'url(#far)', 'url(#far_shade)', 180+i)
    roof = 'M-128,-58 C-96,-68 -74,-86 -60,-116 L60,-116 C74,-86 96,-68 128,-58 C90,-52 -90,-52 -128,-58 Z M-84,0 L-84,-60 L84,-60 L84,0 Z'
    out += below([(x, 470 + 8*math.sin(x/60)) for x in range(0, 1081, 60)], 660, '#7D6A72')
    for x, y, s in [(170, 480, 1.0), (430, 476, 0.8), (660, 480, 1.1), (930, 478, 0.9)]: out += place(x, y, s, path(roof, '#5E4A5C') + path('M-50,-10 L-50,-40 L-26,-40 L-26,-10 Z M20,-10 L20,-40 L46,-40 L46,-10 Z', '#FFCF82'))
    # Far away they turn the village upside down.
    for folder, x, y, size, clip, time, flip in [('enemies/jar_brute', 300, 520, 0.85, 'attack_01', 0.3, 0), ('enemies/fox_blade', 170, 360, 0.62, 'run', 0.1, 1), ('enemies/lantern_spirit', 545, 360, 0.7, 'attack_01', 0.4, 1),
                                                 ('enemies/temple_lion', 800, 530, 0.8, 'run', 0.2, 1), ('enemies/bamboo_monkey', 660, 352, 0.62, 'attack_01', 0.2, 1), ('enemies/moon_moth', 950, 330, 0.6, 'idle_01', 0.3, 1), ('enemies/mud_toad', 500, 540, 0.6, 'run', 0.3, 0)]:
        out += fighter(folder, x, y, size, clip=clip, time=time, flip=flip, flat='#3B2E44')
    out += line('M250,300 L230,262 M380,290 L396,250 M720,300 L736,268 M880,380 L912,352', '#3B2E44', 8)

    left, right = 560, 640
    out += path(f'M0,{left} L1080,{right} L1080,1620 L0,1620 Z', 'url(#morning)') + cloud(240, 760, 1.5, '#FBF5E6', 0.75) + cloud(880, 830, 1.1, '#FBF5E6', 0.7)
    for i, (x, w, h) in enumerate([(160, 420, 330), (930, 460, 400), (560, 360, 220)]): out += peak(x, w, h, 1330, 'url(#karst)', 'url(#karst_shade)', 190+i)
    out += rect(0, 1120, 1080, 200, 'url(#haze)')
    out += below([(x, 1280 + 12*math.sin(x/80)) for x in range(0, 1081, 90)], 1620, '#8FA676')
    out += path('M-20,1640 C120,1470 380,1400 560,1360 C700,1330 800,1310 860,1290 L930,1292 C880,1330 840,1360 820,1400 C800,1450 900,1540 980,1640 Z', '#DCC79C') + path('M820,1400 C800,1450 900,1540 980,1640 L860,1640 C800,1540 760,1460 820,1400 Z', '#C4AA80', 0.7)
    out += gutter(left, right)
    out += pine(985, 1300, 1.6, '#5B8069', '#456555', '#8FB08C', '#6B5545', True) + pine(90, 1310, 0.9, '#6F9483', '#587C70', '#9DBDA5', '#7A6A58')
    for folder, x, size in [('lantern_spirit', 770, 0.5), ('jar_brute', 708, 0.55), ('fox_blade', 650, 0.55)]: # they come along the same road
        out += fighter('enemies/' + folder, x, 1366, size, clip='run', time=0.12, flip=True, gradients=needed)
    # The signpost knows an inn: an arrow and a steaming bowl.
    out += place(912, 1520, 1.15, path('M-9,0 L-7,-210 L7,-210 L9,0 Z', '#8A6848', stroke=INK, width=5) + path('M-86,-190 L70,-196 L104,-160 L72,-122 L-84,-120 Z', '#C79C66', stroke=INK, width=5) + path('M-82,-134 L76,-136 L72,-124 L-82,-122 Z', '#A07A4C') +
        path('M-50,-158 L18,-158 C16,-138 4,-132 -16,-132 C-36,-132 -48,-138 -50,-158 Z', '#F6EEDC', stroke=INK, width=4) + line('M-32,-166 C-38,-174 -26,-178 -32,-186 M-14,-166 C-20,-174 -8,-178 -14,-186 M4,-166 C-2,-174 10,-178 4,-186', INK, 4) + line('M40,-174 L66,-160 L42,-146', INK, 6))
    out += path('M180,1546 C260,1524 520,1524 600,1546 C520,1568 260,1568 180,1546 Z', '#4A3A22', 0.28)
    out += fighter('hero', 390, 1548, 3.35, pose={'hips': [0, 3, 0], 'chest': 3, 'head': -8, 'hand': [-36, -76, 150], 'hand_far': [44, -150], 'foot_near': [-26, 0, 0], 'foot_far': [24, 0, 0]}, wind=-700, gradients=needed)
    for x, y, s in [(60, 1500, 2.0), (690, 1560, 1.8), (1000, 1560, 2.4), (140, 1590, 2.6), (930, 1600, 2.2)]: out += tuft(x, y, s, '#58764A', '#94AC74')
    page(3, [linear('dawn', (0, '#8A5A6E'), (0.6, '#F0A878'), (1, '#F6CF98')), radial('sun', (0, '#FFF3D0'), (0.4, '#FFE7B0', 0.9), (0.46, '#FFD79A', 0.4), (1, '#FFD79A', 0)),
        linear('far', (0, '#A56E74'), (1, '#E2A888')), linear('far_shade', (0, '#96626C'), (1, '#D89E84')), linear('morning', (0, '#9CC4C6'), (0.4, '#CFE0D2'), (0.75, '#F3E9D2')),
        linear('karst', (0, '#93B5B4'), (1, '#DCE3D0')), linear('karst_shade', (0, '#7FA3A6'), (1, '#D6DECB')), linear('haze', (0, '#F3E9D2', 0), (1, '#F3E9D2', 0.9)), *needed.values()], out)

def draw():
    first()
    second()
    third()
