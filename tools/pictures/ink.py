"""How small things are painted: an ink edge outside, three tones cut hard against each other, light from the upper left.

    solid('M0,0 L10,0 ...', tone('gold'))        a shape with its edge; the tones come with it
    emblem('paw', 64, 59, 1.1, '#3C7A22')        a small sign in one colour
"""
from shapes import *
from flat import chain, flatten
from scenes.items import EMBLEMS, INK, emblem, shine, solid

# Light, base, shade.
TONES = dict(
    paper='#FFFBEA #F3E6C4 #CDB683', ivory='#FFFFFF #EFE9DC #BDB5A4', cloud='#FFFFFF #DCE8F2 #A3B8CE', steel='#F4FAFF #B9C9D8 #74889E',
    gold='#FFF0B4 #F2C04E #B97A24', wood='#E3B27C #B5814E #7C5230', bark='#A87A52 #7C5230 #52331C', earth='#EBC592 #B98A58 #7A5432', sand='#FFEBC4 #E0B478 #A87844',
    skin='#FFE3C4 #EDB98A #B57A50', red='#FF8A6E #D8442F #9C2A1E', fire='#FFE27A #F58A2E #C8402F', ember='#FFB45E #E8602E #A82C18', teal='#A8F0E0 #46B4B8 #1F7A8C', bolt='#FFFDF0 #FFE25A #F0A21E', pink='#FFE3F0 #FF9BC8 #C4568C',
    water='#D9F6FF #5FB6EC #2C74C0', ice='#FFFFFF #BFE8FF #74B2E4', wind='#EFFFF6 #9AE6C0 #3CA67E', leaf='#C4E88A #7CC05A #3C7A22', jade='#B8F5D2 #4FCF9C #1F9A74',
    violet='#E9D6FF #A77BEA #6434A8', lilac='#FFFFFF #DCCBFF #A184E0', stone='#D2DCE2 #93A3AE #5A6A76', night='#6B8098 #32465A #1D2A38', dusk='#8C7BD8 #4A3E96 #2C2464')
TONES = {name: tones.split() for name, tones in TONES.items()}
used = {}

def tone(name, way='slope'):
    """Three tones of a colour: from the upper left to the lower right, `flat` from top to bottom, `round` for what is a ball."""
    light, base, shade = TONES[name]
    id = f'{name}-{way}'
    if way == 'round': used[id] = (f'<radialGradient id="{id}" cx="38%" cy="34%" r="64%">' + stops([(0, light), (0.3, light), (0.3, base), (0.78, base), (0.78, shade), (1, shade)]) + '</radialGradient>')
    else: used[id] = linear(id, (0, light), (0.3, light), (0.3, base), (0.68, base), (0.68, shade), (1, shade), x=0 if way == 'flat' else 0.6)
    return f'url(#{id})'

def item(name, body, *gradients, folder='items', size=128):
    metal = [linear('gold', (0, '#FFF0B4'), (0.5, '#F2C04E'), (1, '#B97A24')), linear('silver', (0, '#FFFFFF'), (0.5, '#C9D5E0'), (1, '#7E90A4'))]
    picture(f'pictures/{folder}/{name}', size, size, [*metal, *(used[id] for id in sorted(used)), *gradients], body)

def whole(name, body, folder):
    """An item that stays clear of its picture's edge: what is too large is drawn smaller."""
    xs, ys = [], []
    for outline, look in flatten(re.sub(r'url\(.*?\)', INK, body)):
        pen = look['stroke-width']/2 if look.get('stroke', 'none') != 'none' else 0
        for x, y in (point for pieces, _ in outline for point in chain(pieces)): xs += [x - pen, x + pen]; ys += [y - pen, y + pen]
    size = min(1, 122/(max(xs) - min(xs)), 122/(max(ys) - min(ys)))
    shift = lambda low, high: max(3 - low*size, min(125 - high*size, 64 - 64*size))
    x, y = shift(min(xs), max(xs)), shift(min(ys), max(ys))
    item(name, place(x, y, size, body) if size < 1 or abs(x) + abs(y) > 0.5 else body, folder=folder)

def stick(d, fill, width, edge=4):
    """A line with its ink edge: a cord, a shaft, a stem."""
    return line(d, INK, width + 2*edge) + line(d, fill, width)
def ball(x, y, r, fill, width=4):
    return f'<circle cx="{x}" cy="{y}" r="{r+width/2}" fill="{fill}" stroke="{INK}" stroke-width="{width}"/>\n'
def spark(x, y, r, fill='#FFFFFF'):
    """A four-pointed star."""
    k = r * 0.26
    return path(f'M{x},{y-r:.3g} L{x+k:.3g},{y-k:.3g} L{x+r:.3g},{y} L{x+k:.3g},{y+k:.3g} L{x},{y+r:.3g} L{x-k:.3g},{y+k:.3g} L{x-r:.3g},{y} L{x-k:.3g},{y-k:.3g} Z', fill)

def swirl(r=19, turns=1.6, thick=6, x=0, y=0, start=0, flip=1):
    """The outline of a curl that winds outwards from (x, y) and ends in a point."""
    count = int(turns * 9)
    edge = lambda side: [(x + flip * d * math.cos(a), y + d * math.sin(a)) for i in range(count + 1) for u in [i / count]
                         for a, d in [(start + 2*math.pi*turns*u, r*(0.1 + 0.9*u) + side * thick/2 * min(1, 2.6*(1 - u), 0.5 + 3*u))]]
    return smooth(edge(1) + edge(-1)[::-1]) + ' Z'

# ---------- more emblems, as those in items.py: around (0, 0), 40 wide, in one colour

EMBLEMS.update({
    'heart': 'M0,18 C-14,8 -20,0 -20,-8 C-20,-20 -4,-21 0,-10 C4,-21 20,-20 20,-8 C20,0 14,8 0,18 Z',
    'bolt': 'M4,-21 L-14,3 L-3,3 L-8,21 L15,-6 L3,-6 L11,-21 Z',
    'gust': 'M-19,-6 C-8,-6 4,-4 9,-8 C13,-12 8,-18 3,-14 L0,-18 C6,-25 19,-19 16,-8 C13,1 -4,0 -19,0 Z M-15,5 L10,5 C21,5 21,20 10,20 C6,20 4,18 3,15 L8,13 C11,16 14,11 10,10 L-15,10 Z',
    'peaks': 'M-21,17 L-8,-13 L-2,-3 L5,-19 L21,17 Z M5,-10 L1,0 L5,3 L9,-1 Z',
    'lantern': 'M-6,-21 L6,-21 L6,-16 C16,-14 19,-6 19,0 C19,8 14,13 6,14 L6,20 L-6,20 L-6,14 C-14,13 -19,8 -19,0 C-19,-6 -16,-14 -6,-16 Z M-8,-9 C-11,-3 -11,3 -8,8 L-5,8 C-8,3 -8,-3 -5,-9 Z M8,-9 L5,-9 C8,-3 8,3 5,8 L8,8 C11,3 11,-3 8,-9 Z',
    'charm': swirl(start=-0.6),
})
