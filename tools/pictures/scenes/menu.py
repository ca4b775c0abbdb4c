"""The signs of the menus: the six areas below the fight, and what stands beside it."""
from ink import *
from scenes.missions import home, horn, tower
from scenes.goods import sand
from signs import star

def dummy():
    """A post with arms, a target on its chest and the bandage of the last lesson."""
    return place(0, 2, 1, stick('M-46,-14 L46,-26 M-44,20 L40,8', '#B5814E', 11) + solid('M-19,-40 L19,-40 L20,46 L-20,46 Z', tone('wood')) + solid('M-17,-40 C-22,-62 22,-62 17,-40 Z', tone('bark'), 4) +
        path('M-19,-34 L19,-40 L19,-27 L-19,-21 Z', '#D8442F', stroke=INK, width=3.5) + line('M18,-34 C28,-34 32,-42 40,-44', INK, 11) + line('M18,-34 C28,-34 32,-42 40,-44', '#D8442F', 5) +
        ball(0, 4, 13, '#FFF8E6', 3.5) + ball(0, 4, 5, '#D8442F', 0) + solid('M-34,44 L34,44 L38,56 L-38,56 Z', tone('stone', 'flat'), 4.5)) + \
        place(30, 22, 1, solid('M-5,-50 L0,-62 L5,-50 L5,14 L-5,14 Z', tone('steel', 'flat'), 4) + solid('M-14,12 L14,12 L14,19 L-14,19 Z', tone('gold', 'flat'), 3.5) + stick('M0,24 L0,34', '#1F9A74', 6, 3.5), turn=28)

def book():
    """An open scroll with a secret sign, and its jade ribbon."""
    return solid('M-36,-38 L36,-38 L36,38 L-36,38 Z', tone('paper')) + line('M-24,-22 L-24,24 M24,-22 L24,24', '#CDB683', 4) + \
        place(0, 0, 1, path(EMBLEMS['charm'], '#6434A8').replace('<path', '<path transform="scale(1.1)"')) + \
        solid('M-48,-50 L48,-50 L48,-34 L-48,-34 Z M-48,34 L48,34 L48,50 L-48,50 Z', tone('violet', 'flat')) + \
        solid('M-57,-48 L-48,-48 L-48,-36 L-57,-36 Z M48,-48 L57,-48 L57,-36 L48,-36 Z M-57,36 L-48,36 L-48,48 L-57,48 Z M48,36 L57,36 L57,48 L48,48 Z', '#F2C04E', 3.5)

def helmet():
    """A general's helmet: a plume, a golden brim, lacquered plates down to the shoulders."""
    guard = solid('M-42,10 L-17,12 L-20,46 L-30,54 C-46,46 -55,32 -54,18 Z', tone('red')) + line('M-49,26 L-20,28 M-42,40 L-22,42', '#7A1E16', 4)
    return solid('M-5,-42 C-16,-62 10,-70 34,-50 C22,-50 12,-46 6,-38 Z', tone('red'), 4.5) + path('M-24,8 L24,8 L20,42 L-20,42 Z', '#1D2A38', stroke=INK, width=5) + guard + place(0, 0, 1, guard, flip=True) + \
        solid('M-40,6 C-42,-28 -22,-44 0,-44 C22,-44 42,-28 40,6 Z', tone('teal')) + line('M-20,-36 C-26,-24 -27,-12 -26,0 M20,-36 C26,-24 27,-12 26,0', '#1F7A8C', 4) + \
        solid('M-52,12 C-34,-4 34,-4 52,12 L48,22 C26,10 -26,10 -48,22 Z', tone('gold', 'flat'), 4.5) + solid('M0,-34 L11,-16 L0,2 L-11,-16 Z', tone('gold'), 4) + ball(0, -16, 4, '#D8442F', 0) + ball(0, -44, 6, tone('gold', 'round'), 4)

def notebook():
    """A bound book with a brush across it, and what is done ticked off."""
    return solid('M-38,-48 L32,-48 L36,-44 L36,50 L-38,50 Z', tone('pink')) + solid('M-22,-36 L26,-36 L26,38 L-22,38 Z', tone('paper'), 3.5) + line('M-38,-30 L-28,-30 M-38,-8 L-28,-8 M-38,14 L-28,14 M-38,36 L-28,36', INK, 7) + \
        line('M-12,-20 L-7,-14 L1,-25 M-12,2 L-7,8 L1,-3', '#2C9C7F', 5.5) + line('M8,-18 L18,-18 M8,4 L18,4 M-10,24 L16,24', '#A7977A', 5) + \
        place(34, 14, 1, stick('M0,-46 L0,12', '#B5814E', 7) + solid('M-6,12 L6,12 C9,22 4,30 0,40 C-4,30 -9,22 -6,12 Z', tone('night'), 4) + path('M-6,8 L6,8 L6,14 L-6,14 Z', '#F2C04E', stroke=INK, width=3), turn=28)

def stall():
    """A shop under a striped awning, with a coin on its counter."""
    stripes = ''.join(path(f'M{x},-42 L{x+20},-42 L{x*1.2+24:.0f},-12 C{x*1.2+24:.0f},0 {x*1.2:.0f},0 {x*1.2:.0f},-12 Z', fill, stroke=INK, width=4) for x, fill in ((-50, '#D8442F'), (-30, '#FFF3D8'), (-10, '#D8442F'), (10, '#FFF3D8'), (30, '#D8442F')))
    return solid('M-46,-14 L46,-14 L46,50 L-46,50 Z', tone('wood')) + path('M-36,-6 L36,-6 L36,20 L-36,20 Z', '#2C2030') + solid('M-54,18 L54,18 L54,30 L-54,30 Z', tone('sand', 'flat'), 4.5) + \
        ball(-18, 8, 11, tone('gold', 'round'), 4) + path('M-21,5 L-15,5 L-15,11 L-21,11 Z', '#8A5A1E') + solid('M6,16 L10,-2 L24,-2 L28,16 Z', tone('jade'), 4) + stripes + solid('M-54,-52 L54,-52 L54,-42 L-54,-42 Z', tone('gold', 'flat'), 4)

def steps():
    """Three places for the best, a star above the first."""
    return solid('M-18,-8 L18,-8 L18,48 L-18,48 Z', tone('gold')) + solid('M-54,14 L-18,14 L-18,48 L-54,48 Z', tone('steel')) + solid('M18,24 L54,24 L54,48 L18,48 Z', tone('ember')) + \
        line('M-3,8 L3,4 L3,30', INK, 7) + star(0, -34, 1.25, 'red')

def calendar():
    """A leaf for each day; today's wears a seal."""
    days = ''.join(path(f'M{x},{y} L{x+14},{y} L{x+14},{y+12} L{x},{y+12} Z', '#CDB683') for y in (-8, 12, 32) for x in (-34, -12, 10) if (x, y) != (10, 32))
    return solid('M-46,-38 L46,-38 L46,52 L-46,52 Z', tone('paper')) + solid('M-46,-42 L46,-42 L46,-18 L-46,-18 Z', tone('jade', 'flat')) + stick('M-24,-54 L-24,-34 M24,-54 L24,-34', '#F2C04E', 6) + days + ball(24, 34, 17, tone('red', 'round'), 4) + line('M16,34 L22,41 L33,27', '#FFF8E6', 6)

def banner():
    """The flag under which a guild meets."""
    return stick('M-36,-54 L-36,56', '#B5814E', 8) + solid('M-30,-46 C-8,-58 14,-32 50,-44 L38,-14 L50,18 C14,28 -8,2 -30,14 Z', tone('ember')) + place(4, -16, 1, path(EMBLEMS['peaks'], '#FFF3D8').replace('<path', '<path transform="scale(0.86)"')) + ball(-36, -54, 8, tone('gold', 'round'), 4)

def letter():
    return solid('M-52,-34 L52,-34 L52,38 L-52,38 Z', tone('paper')) + line('M-50,36 L-12,2 M50,36 L12,2', '#CDB683', 5) + path('M-52,-34 L52,-34 L0,14 Z', '#FFFBEA', stroke=INK, width=5) + ball(0, 8, 14, tone('red', 'round'), 4) + emblem('star', 0, 8, 0.42, '#FFD9B8')

def sack():
    return solid('M-22,-34 C-22,-58 22,-58 22,-34 L12,-34 C12,-44 -12,-44 -12,-34 Z', tone('bark'), 4) + solid('M-36,-36 L36,-36 C46,-10 46,20 42,52 L-42,52 C-46,20 -46,-10 -36,-36 Z', tone('ember')) + solid('M-40,-38 L40,-38 L36,4 C14,14 -14,14 -36,4 Z', tone('sand'), 4.5) + \
        solid('M-26,20 L26,20 L26,48 L-26,48 Z', tone('earth'), 4) + solid('M-8,0 L8,0 L8,24 L-8,24 Z', tone('gold'), 4)

def wheel():
    teeth = ''.join(place(0, 0, 1, solid('M-11,-54 L11,-54 L14,-34 L-14,-34 Z', tone('steel'), 4.5), turn=45*i) for i in range(8))
    return teeth + ball(0, 0, 39, tone('steel', 'round'), 4.5) + ball(0, 0, 15, '#33424E', 4.5)

def moon():
    return solid('M14,-52 C-30,-50 -52,-14 -42,16 C-32,48 10,60 42,34 C14,34 -6,18 -6,-8 C-6,-28 2,-42 14,-52 Z', tone('bolt')) + star(32, -18, 0.8, 'lilac') + spark(12, 6, 8, '#FFFFFF')

def chest():
    """What is saved lies safe: a small box that takes in an arrow of light."""
    return solid('M-50,2 L50,2 L46,52 L-46,52 Z', tone('wood')) + solid('M-54,-6 L54,-6 L54,12 L-54,12 Z', tone('gold', 'flat'), 4.5) + path('M-9,6 L9,6 L9,26 L-9,26 Z', '#FFF0B4', stroke=INK, width=4) + \
        solid('M-11,-56 L11,-56 L11,-34 L26,-34 L0,-8 L-26,-34 L-11,-34 Z', tone('jade', 'flat'))

def gift(box, ribbon):
    return solid('M-44,-8 L44,-8 L40,50 L-40,50 Z', tone(box)) + solid('M-50,-26 L50,-26 L50,-6 L-50,-6 Z', tone(box, 'flat')) + solid('M-9,-26 L9,-26 L9,50 L-9,50 Z', tone(ribbon, 'flat'), 3.5) + \
        solid('M0,-28 C-10,-54 -40,-56 -36,-38 C-34,-28 -14,-26 0,-28 Z M0,-28 C10,-54 40,-56 36,-38 C34,-28 14,-26 0,-28 Z', tone(ribbon), 4)

def guestbook():
    """Who was here writes his name."""
    page = solid('M-2,-30 C-16,-42 -38,-42 -54,-34 L-54,40 C-38,32 -16,32 -2,44 Z', tone('paper'))
    return solid('M-58,-28 L58,-28 L58,50 L-58,50 Z', tone('wood')) + page + place(0, 0, 1, page, flip=True) + line('M-42,-18 L-16,-20 M-42,-2 L-16,-4 M-42,14 L-24,12 M16,-20 L40,-18', '#A7977A', 5) + \
        place(26, 6, 1, solid('M0,28 C-12,10 -14,-22 6,-54 C22,-30 20,4 6,22 Z', tone('jade'), 4.5) + line('M5,-38 C4,-14 2,10 0,36', INK, 4), turn=24)

def bars():
    """How strong one is in what."""
    return ''.join(solid(f'M{x},{y} L{x+24},{y} L{x+24},44 L{x},44 Z', tone(colours), 4.5) for x, y, colours in ((-48, 6, 'red'), (-12, -22, 'gold'), (24, -46, 'jade'))) + solid('M-56,40 L56,40 L56,52 L-56,52 Z', tone('steel', 'flat'), 4.5)

def ribbon():
    """A title, as one wears it."""
    return solid('M-56,-6 L-34,-6 L-34,34 L-56,34 L-46,14 Z M56,-6 L34,-6 L34,34 L56,34 L46,14 Z', tone('ember')) + solid('M-42,-22 L42,-22 L42,22 L-42,22 Z', tone('red')) + star(0, -1, 0.92, 'gold')

def lens():
    """Three ways to see: near, as usual, far."""
    return stick('M16,16 L44,44', '#B5814E', 13) + ball(-10, -10, 36, tone('gold', 'round'), 5) + ball(-10, -10, 25, tone('ice', 'round'), 4) + shine('M-26,-16 C-22,-24 -16,-28 -8,-28', 5)
def binoculars():
    barrel = solid('M-48,20 L-36,-34 L-12,-34 L-6,20 Z', tone('wood')) + solid('M-38,-46 L-12,-46 L-12,-32 L-38,-32 Z', tone('gold', 'flat'), 4.5) + ball(-27, 24, 22, tone('gold', 'round'), 4.5) + ball(-27, 24, 14, tone('ice', 'round'), 3.5)
    return solid('M-12,-20 L12,-20 L12,8 L-12,8 Z', tone('bark', 'flat'), 4.5) + barrel + place(0, 0, 1, barrel, flip=True)
def spyglass():
    return place(0, 0, 1, solid('M-58,-10 L-24,-12 L-24,12 L-58,10 Z', tone('wood', 'flat')) + solid('M-26,-16 L10,-18 L10,18 L-26,16 Z', tone('sand', 'flat')) + solid('M8,-22 L46,-26 L46,26 L8,22 Z', tone('wood', 'flat')) +
        solid('M44,-30 L56,-30 L56,30 L44,30 Z', tone('gold', 'flat'), 4.5) + solid('M-30,-18 L-20,-18 L-20,18 L-30,18 Z M4,-24 L14,-24 L14,24 L4,24 Z', tone('gold', 'flat'), 4), turn=-38)

def blades():
    """On to the boss."""
    blade = place(0, 0, 1, solid('M-7,-60 L0,-70 L7,-60 L7,22 L-7,22 Z', tone('steel')) + solid('M-20,20 L20,20 L20,30 L-20,30 Z', tone('gold', 'flat'), 4) + stick('M0,34 L0,50', '#D8442F', 8) + ball(0, 54, 6, tone('gold', 'round'), 3.5), turn=45)
    return place(0, 4, 1, blade) + place(0, 4, 1, blade, flip=True)

def door():
    """The way out of a fight."""
    return solid('M-40,-52 L28,-52 L28,52 L-40,52 Z', tone('stone')) + path('M-28,-40 L16,-40 L16,52 L-28,52 Z', '#1D2A38') + solid('M-28,-40 L4,-30 L4,60 L-28,52 Z', tone('red'), 4.5) + ball(-5, 16, 4, '#FFD659', 2.5) + \
        solid('M14,-12 L34,-12 L34,-26 L58,0 L34,26 L34,12 L14,12 Z', tone('gold', 'flat'))

def dice():
    return place(-14, 12, 1, solid('M-28,-28 L28,-28 L28,28 L-28,28 Z', tone('ivory')) + ''.join(ball(x, y, 5, '#D8442F', 0) for x, y in ((-14, -14), (14, 14), (0, 0), (14, -14), (-14, 14))), turn=-14) + \
        place(26, -24, 0.8, solid('M-28,-28 L28,-28 L28,28 L-28,28 Z', tone('pink')) + ball(0, 0, 9, '#7A1E4E', 0), turn=18)

def sprig():
    leaf = lambda x, y, turn: place(x, y, 1, solid('M0,0 C-16,-10 -18,-28 0,-44 C18,-28 16,-10 0,0 Z', tone('leaf'), 4.5) + line('M0,-6 L0,-30', '#3C7A22', 3.5), turn=turn)
    return stick('M-30,52 C-16,20 -4,0 14,-30', '#8A5A34', 7) + leaf(12, -22, 18) + leaf(-2, 2, -58) + leaf(4, -2, 74) + leaf(-18, 30, -72) + leaf(-12, 26, 64)

SIGNS = dict(near=lens, middle=binoculars, far=spyglass, boss=blades, retreat=door, options=dice, perks=sprig, guests=guestbook, stats=bars, title=ribbon, training=dummy, tactics=book, equipment=helmet, quest=notebook, shop=stall, ranking=steps, daily=calendar, guild=banner, hideout=home, mail=letter, bag=sack, notice=horn, settings=wheel, sleep=moon, save=chest,
             gift=lambda: gift('pink', 'gold'), jade=lambda: gift('jade', 'gold'))

def draw():
    for name, sign in SIGNS.items(): whole(name, place(64, 64, 1.14, sign()), folder='menu')
    whole('dungeon', tower('ivory', 'water'), folder='menu')
    whole('reward', sand(tone('red', 'flat'), '#8E2419', '#F2C04E', False), folder='menu')
