"""The road's seven places when it leads through them again: the same pictures in the evening, by night and in another season.

A veil gives the field another colour and darkens the edges of the screen. What flies about or shines lies over it.
All else comes from the places' own map.json and front layers, so whoever changes those draws this anew.
"""
import json, random
from shapes import *

FIELDS = dict(road='#DCC79C', bamboo_grove='#B5B184', snowy_pass='#DDE5EA', swamp='#7C8E74', burning_village='#A98268', sky_temple='#DCD6C4', spirit_realm='#94A6C4')

def swarm(picture, count, size, band, move, **more):
    return dict(picture='../' + picture, speed=1, count=count, band=band, size=size, move=move, **more)

FIREFLIES = swarm('swamp/firefly', 26, [0.5, 1.1], [300, 1500], [8, -6], waver=[70, 7], blink=3.1, blend='add')
SPIRITS = swarm('spirit_realm/light', 20, [0.5, 1.3], [300, 1500], [0, -18], waver=[30, 6], blink=4.6, blend='add')
EMBERS = swarm('burning_village/ember', 46, [0.4, 1.1], [200, 1500], [46, -110], waver=[36, 2.7], blink=1.9)
FLAKES = swarm('snowy_pass/flake', 60, [0.4, 1.1], [-20, 1500], [-40, 90], waver=[40, 4])
STORM = swarm('snowy_pass/flake', 110, [0.5, 1.3], [-20, 1600], [-420, 300], waver=[30, 2])
PETALS = swarm('spirit_realm/petal', 34, [0.9, 1.8], [100, 1500], [-50, 52], waver=[44, 3.7], spin=6, flutter=2.3)
SEEDS = swarm('battlefield/seed', 16, [0.5, 1], [300, 1500], [-40, 12], waver=[30, 4.4])
RAIN = swarm('bamboo_grove_4/drop', 60, [0.6, 1.2], [-100, 1900], [-330, 1500], alpha=0.7)
LANTERNS = swarm('sky_temple_3/lantern', 12, [0.4, 0.9], [200, 1700], [9, -34], waver=[16, 6])
LEAVES = swarm('road_4/leaf', 26, [0.7, 1.3], [100, 1500], [-60, 80], waver=[60, 3.3], spin=5, flutter=1.9)
LYING = dict(picture='../road_4/leaves', pieces=6, cell=[190, 150], share=0.6, size=[0.9, 1.4])
LAMPS = dict(picture='lamps', y=640, speed=0.55, pulse=[0.75, 2.3], blend='add')

# The number is that of the visit. A place has the light on the fighters, their shadow, the field's colour, and what is new there.
ROUNDS = {
    2: dict(
        road=('#FFEAD8', '#4A2A2E', '#D39C7E', [SEEDS]),
        bamboo_grove=('#FFF0CC', '#3E3420', '#C2A25C', [SEEDS]),
        snowy_pass=('#FFEAEC', '#5C4A6C', '#E2B9C2', []),
        swamp=('#F6E4C4', '#2C2018', '#A08358', []),
        burning_village=('#EEE0F0', '#2A1C30', '#8A7088', []),
        sky_temple=('#FFE8D8', '#5A3A54', '#E2AE94', [PETALS]),
        spirit_realm=('#FFE2F0', '#34183E', '#B488A8', [])),
    3: dict(
        road=('#D4DEFF', '#1C2444', '#7C8CB0', [LAMPS, FIREFLIES]),
        bamboo_grove=('#D0F0EC', '#12302E', '#648C88', [LAMPS, FIREFLIES]),
        snowy_pass=('#D4E2FF', '#24346A', '#8CA4D4', []),
        swamp=('#C8E4F0', '#0C1C2C', '#54748A', [SPIRITS]),
        burning_village=('#FFD8C6', '#200C10', '#8C5C58', [EMBERS]),
        sky_temple=('#DCDCFF', '#2C2858', '#8C8EC0', [LAMPS, LANTERNS]),
        spirit_realm=('#CCDCFF', '#101840', '#5878A8', [SPIRITS])),
    4: dict(
        road=('#FFF2DC', '#4A3420', '#D0A870', [LYING, LEAVES]),
        bamboo_grove=('#E2F0E8', '#26342C', '#8A9E90', [RAIN]),
        snowy_pass=('#E8F0F8', '#44546A', '#A8B6C4', [STORM]),
        swamp=('#EAF6F6', '#2C4448', '#A2B8B6', [FLAKES]),
        burning_village=('#F0F0F4', '#34343C', '#A2A0A8', [FLAKES]),
        sky_temple=('#FFFAF4', '#4C5A50', '#C4D4B4', [PETALS]),
        spirit_realm=('#FFE6E2', '#381824', '#B6848E', [LYING, LEAVES]))}

def veil(field, wanted):
    """The thinnest one that turns the field into the wanted colour: its own colour, and how much of it."""
    pairs = list(zip(parts(field), parts(wanted)))
    share = max((a - b)/a if b < a else (b - a)/(255 - a) for a, b in pairs)
    return '#' + ''.join(f'{min(255, max(0, round(a + (b - a)/share))):02X}' for a, b in pairs), round(share, 2)

def maple(x, y, s, turn, fill, vein):
    return place(x, y, s, path('M0,-20 L5,-9 L14,-13 L11,-3 L20,2 L10,5 L12,13 L3,9 L0,20 L-3,9 L-12,13 L-10,5 L-20,2 L-11,-3 L-14,-13 L-5,-9 Z', fill) + line('M0,-12 L0,26 M0,6 L12,0 M0,6 L-12,0', vein, 2), turn=turn)

def night(folder, more=''):
    r = random.Random(12)
    stars = ''.join(circle(r.uniform(0, 1080), r.uniform(0, 620), r.choice((2, 2, 3)), '#FFFFFF') for i in range(60))
    moon = circle(770, 420, 260, 'url(#halo)') + circle(770, 420, 84, '#FFFFFF') + circle(742, 396, 24, '#B8CCF4', 0.5) + circle(790, 452, 30, '#B8CCF4', 0.4) + circle(806, 388, 14, '#B8CCF4', 0.5)
    picture(f'maps/{folder}/sky', 1080, 960,
        [linear('sky', (0, '#040A2C'), (0.5, '#24387C'), (1, '#8098D0')), radial('halo', (0, '#DCE8FF', 0.7), (0.3, '#BCD0FF', 0.4), (1, '#90B0F0', 0)),
         linear('aurora', (0, '#9060E0', 0), (0.45, '#40D0B0', 0.5), (0.92, '#60FFB0', 0.95), (1, '#60FFB0', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + stars + more + moon)

def aurora(y, high, slope):
    """A curtain of light in folds. Each is as slanted as the edge there, or their light would end in steps."""
    edge = [(x, y + slope*x + 34*math.sin(x/70) + 16*math.sin(x/31)) for x in range(0, 1081, 30)]
    return ''.join(f'<g transform="matrix(1 {(b-a)/30:.2f} 0 1 {x} {n(a-high)})">' + path(f'M0,0 L30,0 L30,{high} L0,{high} Z', 'url(#aurora)', round(0.5 + 0.4*math.sin(x/47), 2)) + '</g>\n' for (x, a), (_, b) in zip(edge, edge[1:]))

def draw_new():
    """What no place has by day."""
    picture('maps/road_2/sky', 1080, 960,
        [linear('sky', (0, '#4A5084'), (0.4, '#A47890'), (0.7, '#F0AC84'), (1, '#FFE8C0')), radial('sun', (0, '#FFFFE8'), (0.3, '#FFF4C0'), (0.34, '#FFD880', 0.5), (1, '#FFB060', 0))],
        rect(0, 0, 1080, 960, 'url(#sky)') + circle(380, 520, 260, 'url(#sun)'), soft=True)
    night('road_3')
    night('snowy_pass_3', aurora(330, 250, 0.12) + aurora(520, 200, -0.1))

    r = random.Random(5)
    reds = [('#C8452E', '#8E2C24'), ('#DE7A2C', '#A4501E'), ('#E3A83A', '#A87422')]
    picture('maps/road_4/leaf', 48, 56, [], maple(24, 24, 1, 0, *reds[0]))
    strip('maps/road_4/leaves', 120, 80, [''.join(maple(r.uniform(-38, 38), r.uniform(-20, 20), r.uniform(0.5, 0.8), r.uniform(0, 360), *r.choice(reds)) for i in range(count)) for count in (1, 2, 3, 1, 2, 4)])
    picture('maps/bamboo_grove_4/drop', 40, 150, [linear('drop', (0, '#F0FAFF', 0), (1, '#F0FAFF', 0.8))], path('M36,0 L38,0 L6,150 L2,150 Z', 'url(#drop)'))
    picture('maps/sky_temple_3/lantern', 90, 100, [radial('glow', (0, '#FFD070', 0.7), (1, '#FF9A3C', 0)), linear('paper', (0, '#F0803C'), (1, '#FFE69A'))],
        circle(45, 50, 45, 'url(#glow)') + path('M28,30 C34,20 56,20 62,30 L57,72 L33,72 Z', 'url(#paper)') + path('M33,72 L57,72 L56,77 L34,77 Z', '#A04A2A'))
    for folder, width, lamps in (('road_3', 2160, (720, 1560)), ('bamboo_grove_3', 1620, (440, 860)), ('sky_temple_3', 2160, (330, 790, 1455, 1830))): # as wide as what they stand in
        picture(f'maps/{folder}/lamps', width, 220, [radial('glow', (0, '#FFE9A0'), (0.12, '#FFD070', 0.7), (0.4, '#FFB050', 0.25), (1, '#FF9A3C', 0))],
            ''.join(circle(x, 110, 110, 'url(#glow)') for x in lamps), soft=True)

def draw():
    draw_new()
    for number, places in ROUNDS.items():
        for name, (light, shadow, wanted, new) in places.items():
            folder = f'{name}_{number}'
            colour, share = veil(FIELDS[name], wanted)
            edge = mixed(colour, shadow, 0.5), round(min(1, share + 0.2), 2)
            picture(f'maps/{folder}/veil', 27, 72, [radial('veil', (0, colour, share), (0.6, colour, share), (1, *edge))], rect(0, 0, 27, 54, 'url(#veil)') + path('M0,54 L27,54 L27,72 L0,72 Z', *edge))
            with open(f'{CONTENT}maps/{name}/map.json') as file: day = json.load(file)['layers']
            for layer in day:
                own = layer['picture']
                layer['picture'] = f'../{name}/{own}'
                if layer.get('front') and 'count' not in layer: # it lies before the veil
                    with open(f'{CONTENT}maps/{name}/{own}.svg') as file: markup = mixed(file.read(), colour, share)
                    with open(f'{CONTENT}maps/{folder}/{own}.svg', 'w') as file: file.write(markup)
                    layer['picture'] = own
            if number < 4 and name != 'burning_village': # there smoke hides it
                day[0]['picture'] = 'sky' if os.path.exists(f'{CONTENT}maps/{folder}/sky.svg') else f'../road_{number}/sky'
            split = 1 + max(i for i, layer in enumerate(day) if 'pieces' in layer) # what comes later flies
            lying = [layer for layer in new if 'pieces' in layer]
            flying = [layer for layer in new if 'pieces' not in layer]
            near = [layer | dict(speed=1.2, front=True, count=layer['count']//4, size=[round(1.6*size, 2) for size in layer['size']], band=[200, 1800]) for layer in flying if 'count' in layer]
            write_map(folder, light, shadow, day[:split] + lying + [dict(picture='veil', y=0, speed=0)] + flying + day[split:] + near)
