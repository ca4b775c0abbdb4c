"""What missions, events and guide quests ask for, and the doors of the dungeons."""
from ink import *
from scenes.goods import sand
from scenes.skills import ELEMENT_SIGNS, GROUNDS, ORDER
from scenes.stats import up
from signs import burst, peak, puff, rock, star

def painted(name, colours, size=1.5):
    """An emblem as a thing of its own."""
    return path(EMBLEMS[name], INK, stroke=INK, width=9/size) .replace('<path', f'<path transform="scale({size})"') + f'<path transform="scale({size})" d="{EMBLEMS[name]}" fill-rule="evenodd" fill="{tone(colours)}"/>\n'

def summon(sign, colours):
    """A circle of light, out of which something comes."""
    beads = ''.join(ball(n(64 + 50*math.cos(a)), n(64 + 50*math.sin(a)), 6, tone('gold', 'round'), 3.5) for a in (math.pi*(i/4 + 0.125) for i in range(8)))
    return ball(64, 64, 50, tone('violet', 'round'), 5) + ball(64, 64, 39, '#2C2464', 3) + place(64, 64, 1, path('M0,-36 L10,-10 L36,0 L10,10 L0,36 L-10,10 L-36,0 L-10,-10 Z', '#8C7BD8')) + beads + place(64, 64, 1, painted(sign, colours, 1.42))

def gate(stone, sign, colours):
    """A door into the rock; what is to be had inside shines in it."""
    light, base, low = TONES[stone]
    return solid('M12,118 L12,58 C12,26 36,8 64,8 C92,8 116,26 116,58 L116,118 Z', tone(stone)) + line('M14,84 L32,84 M96,84 L114,84 M22,40 L38,50 M106,40 L90,50 M50,12 L54,28 M78,12 L74,28', low, 4) + \
        path('M32,118 L32,60 C32,40 46,28 64,28 C82,28 96,40 96,60 L96,118 Z', '#1D2440', stroke=INK, width=4) + path('M42,118 L42,66 C42,50 52,40 64,40 C76,40 86,50 86,66 L86,118 Z', '#46508C') + place(64, 80, 1, painted(sign, colours, 1.28)) + \
        solid('M6,112 L122,112 L122,122 L6,122 Z', tone('stone', 'flat'), 4) + solid('M52,2 L76,2 L72,22 L56,22 Z', tone('gold'), 4)

def tower(wall, roof, sign=''):
    """Three storeys under curved roofs."""
    eave = lambda y, w: solid(f'M{64-w},{y} C{64-w*0.7:.0f},{y-4} {64-w*0.5:.0f},{y-12} {64-w*0.4:.0f},{y-20} L{64+w*0.4:.0f},{y-20} C{64+w*0.5:.0f},{y-12} {64+w*0.7:.0f},{y-4} {64+w},{y} C{64+w*0.5:.0f},{y+7} {64-w*0.5:.0f},{y+7} {64-w},{y} Z', tone(roof, 'flat'), 4.5)
    return solid('M28,82 L100,82 L104,118 L24,118 Z M36,52 L92,52 L94,80 L34,80 Z M44,26 L84,26 L86,50 L42,50 Z', tone(wall)) + path('M54,118 L54,102 C54,92 74,92 74,102 L74,118 Z', INK) + path('M57,58 L71,58 L71,72 L57,72 Z M44,60 L50,60 L50,70 L44,70 Z M78,60 L84,60 L84,70 L78,70 Z', '#FFD659', stroke=INK, width=3) + \
        eave(84, 56) + eave(54, 46) + eave(28, 36) + line('M64,8 L64,2', INK, 9) + line('M64,8 L64,2', '#F2C04E', 4) + (ball(64, 48, 20, '#FFFDF4', 4) + emblem(sign, 64, 48, 0.78, TONES[roof][2]) if sign else '')

def hole(colours):
    """Where the ground ends: broken rock floats around something that turns, and its middle is black."""
    light, base, low = TONES[colours]
    shards = ''.join(rock(x, y, s, t, 'stone') for x, y, s, t in ((18, 30, 0.5, 20), (108, 22, 0.42, 60), (16, 100, 0.46, 100), (110, 102, 0.56, 10)))
    arms = ''.join(place(64, 64, 1, solid('M6,-12 C20,-26 26,-44 8,-56 C42,-54 54,-22 34,2 Z', tone(colours), 4), turn=90*i) for i in range(4))
    return arms + shards + ball(64, 64, 27, low, 3) + ball(64, 64, 18, INK, 1) + line('M50,60 C52,52 58,48 66,49', light, 4)

def anvil(): return solid('M-52,-8 L-22,-12 L44,-12 C46,0 36,8 22,10 L22,22 L36,32 L36,46 L-30,46 L-30,32 L-16,22 L-16,12 C-32,10 -46,4 -52,-8 Z', tone('steel', 'flat')) + line('M-40,-5 L38,-6', '#FFFFFF', 4)
def hammer(): return place(6, -30, 1, stick('M-8,6 L34,22', '#B5814E', 8) + solid('M-26,-16 L-4,-20 L4,14 L-18,20 Z', tone('gold'), 4.5), turn=-8)
def scroll(sign, colours): return solid('M-32,-36 L32,-36 L32,36 L-32,36 Z', tone('paper')) + place(0, 0, 1, painted(sign, colours, 1.15)) + solid('M-44,-48 L44,-48 L44,-34 L-44,-34 Z M-44,34 L44,34 L44,48 L-44,48 Z', tone('red', 'flat'), 4.5) + solid('M-54,-46 L-45,-46 L-45,-36 L-54,-36 Z M45,-46 L54,-46 L54,-36 L45,-36 Z M-54,36 L-45,36 L-45,46 L-54,46 Z M45,36 L54,36 L54,46 L45,46 Z', '#F2C04E', 3)
def horn(): return solid('M-46,-14 L-18,-16 L34,-46 L34,40 L-18,14 L-46,10 Z', tone('red')) + solid('M-34,12 L-16,14 L-10,44 L-26,44 Z', tone('wood'), 4) + solid('M34,-48 C44,-30 44,24 34,42 C28,24 28,-30 34,-48 Z', tone('gold'), 4) + line('M-18,-14 L-18,12', '#7A1E16', 4) + shine('M-38,-8 L-24,-9', 4)
def laurel(s=1):
    twig = line('M-6,48 C-44,40 -52,-2 -34,-38', INK, 12) + ''.join(place(x, y, 1, solid('M0,0 C-12,-6 -14,-20 -4,-30 C8,-22 10,-8 0,0 Z', tone('gold'), 3.5), turn=t) for x, y, t in ((-14, 44, -84), (-32, 34, -62), (-42, 16, -40), (-45, -4, -22), (-40, -22, 6), (-22, 36, 10), (-32, 18, 34), (-35, 0, 46), (-32, -16, 58)))
    return place(0, 0, s, twig + place(0, 0, 1, twig, flip=True))
def diamond(): return solid('M-28,-36 L28,-36 L48,-10 L0,46 L-48,-10 Z', '#5FC8F5') + path('M-28,-36 L28,-36 L17,-10 L-17,-10 Z', '#E4FAFF') + path('M-48,-10 L-17,-10 L0,46 Z', '#7CD4F8') + path('M-17,-10 L17,-10 L0,46 Z', '#A9E9FF') + path('M17,-10 L48,-10 L0,46 Z', '#2F9AD8') + shine('M-20,-28 L-2,-28', 5)
def flagged(): return peak(-20, 36, 62, 62, 'jade') + peak(18, 38, 72, 80, 'stone') + solid('M-52,46 C-50,30 -20,30 -6,34 C12,28 46,30 52,46 Z', tone('leaf', 'flat'), 4) + path('M-16,46 C-6,40 -14,36 2,32 L10,32 C2,38 10,40 4,46 Z', '#FFEBC4') + stick('M18,-38 L18,-54', '#8A5A34', 4, 3) + solid('M20,-56 L46,-48 L20,-38 Z', tone('red'), 4)
def home(): return solid('M-34,0 L34,0 L32,44 L-32,44 Z', tone('paper')) + path('M-8,44 L-8,20 C-8,12 10,12 10,20 L10,44 Z', '#7C3A2A') + path('M-26,14 L-14,14 L-14,26 L-26,26 Z M16,14 L27,14 L27,26 L16,26 Z', '#FFD659', stroke=INK, width=3) + solid('M-56,2 C-38,-6 -26,-20 -20,-36 L20,-36 C26,-20 38,-6 56,2 C40,10 -40,10 -56,2 Z', tone('teal', 'flat')) + solid('M-26,-44 L26,-44 L22,-33 L-22,-33 Z', '#F2C04E', 4) + line('M-28,-4 C-18,-12 -12,-22 -10,-30 M0,-2 L0,-30 M28,-4 C18,-12 12,-22 10,-30', '#1F7A8C', 3.5)
def dawn(): return burst(54, 11, 'bolt', 0, 4, 0.66) + ball(0, 4, 28, tone('fire', 'round'), 4) + puff(-14, 34, 0.92, 'cloud') + puff(30, 38, 0.62, 'cloud', True)
def beaten():
    half = lambda d, fill: solid(d, fill, 4.5)
    return place(-5, 3, 1, half('M-46,-44 C-46,-24 -38,-18 -28,-18 L8,-18 L-4,0 L8,14 L-6,46 C-22,42 -34,28 -36,8 C-52,2 -58,-18 -46,-44 Z', tone('red')) + path('M-25,-4 L-9,4 L-21,13 Z', '#FFE25A', stroke=INK, width=3)) + \
        place(7, -3, 1, half('M46,-44 C58,-18 52,2 36,8 C34,30 20,42 2,46 L14,14 L2,0 L14,-18 L28,-18 C38,-18 46,-24 46,-44 Z', tone('red')) + path('M27,-4 L17,3 L25,12 Z', '#FFE25A', stroke=INK, width=3)) + place(2, 0, 1, solid('M14,-56 C10,-20 4,20 -14,56 C-6,20 0,-20 14,-56 Z', '#FFFFFF', 3.5))
def seedling(): return stick('M0,8 C-2,-8 2,-18 0,-28', '#4F9C3A', 8) + solid('M-2,-10 C-20,-4 -42,-14 -48,-38 C-24,-42 -4,-32 -2,-10 Z', tone('leaf')) + solid('M2,-16 C2,-38 24,-48 48,-44 C44,-22 24,-10 2,-16 Z', tone('leaf')) + solid('M-34,6 L34,6 L26,46 L-26,46 Z', tone('ember')) + solid('M-40,0 L40,0 L38,14 L-38,14 Z', tone('ember', 'flat'), 4)
def rocket(): return place(0, 0, 1, solid('M-14,-20 L-34,8 L-14,6 Z M14,-20 L34,8 L14,6 Z', tone('gold'), 4) + solid('M-14,10 C-22,26 -10,30 -12,44 C-4,40 -2,48 0,56 C4,46 8,44 14,46 C10,32 22,26 14,10 Z', tone('fire', 'flat'), 4) + solid('M0,-56 C14,-42 18,-26 16,12 L-16,12 C-18,-26 -14,-42 0,-56 Z', tone('red')) + path('M-15,-16 L15,-16 L16,-4 L-16,-4 Z', '#FFD659') + emblem('bolt', 0, -28, 0.5, '#FFF8E6'), turn=38)
def lanterns(): return line('M-54,-44 C-20,-28 20,-28 54,-44', INK, 9) + line('M-54,-44 C-20,-28 20,-28 54,-44', '#F2C04E', 4) + ''.join(place(x, y, 0.96, line('M0,-24 L0,-34', INK, 5) + solid('M-11,-24 L11,-24 C26,-16 26,12 11,20 L-11,20 C-26,12 -26,-16 -11,-24 Z', tone(c), 4.5) + path('M-5,-20 L5,-20 C10,-12 10,8 5,16 L-5,16 C-10,8 -10,-12 -5,-20 Z', '#FFF3B8') + line('M0,22 L0,36', '#D8442F', 5)) for x, y, c in ((-34, 4, 'pink'), (34, 4, 'teal'), (0, 16, 'red')))

def missions():
    yield 'kill', beaten()
    yield 'login', dawn()
    yield 'levelEquip', place(0, 6, 1, anvil() + hammer()) + spark(-38, -30, 12, '#FFE27A')
    yield 'levelSkill', place(-6, 0, 0.96, scroll('flame', 'fire')) + up()
    yield 'advertShop', place(-8, 4, 1, horn()) + line('M38,-20 L52,-28 M42,2 L56,2 M38,22 L52,30', INK, 12) + line('M38,-20 L52,-28 M42,2 L56,2 M38,22 L52,30', '#FFD659', 5)
    yield 'allClear', laurel(1.04) + star(0, 0, 1.3, 'red')
    yield 'useDia', diamond() + place(32, 28, 0.86, solid('M0,28 L26,-2 L11,-2 L11,-26 L-11,-26 L-11,-2 L-26,-2 Z', tone('red', 'flat'), 5))
    yield 'hideout', home()
    yield 'stage', flagged()
    yield 'newbie', seedling()
    yield 'boost', rocket()
    yield 'festival', lanterns()

DOORS = [('gold', 'coin', 'gold'), ('steel', 'stone', 'ice'), ('ember', 'book', 'paper'), ('wind', 'balance', 'ivory'), ('water', 'shield', 'ice'), ('leaf', 'leaf', 'leaf'), ('stone', 'drop', 'lilac'), ('jade', 'spring', 'jade'), ('lilac', 'flower', 'pink')]

def draw():
    for name, sign in missions(): whole(name, place(64, 64, 1.04, sign), folder='signs')
    whole('time', sand(tone('red', 'flat'), '#8E2419', '#F2C04E', False), folder='signs')
    for name, look in dict(Equip=('sabre', 'ice'), Skill=('flame', 'fire'), Passive=('balance', 'wind'), Pet=('paw', 'pink'), Stele=('stele', 'steel'), Tactics=('charm', 'teal'), All=('star', 'gold')).items(): whole('summon' + name, summon(*look), folder='signs')
    for i, look in enumerate(DOORS): whole(f'dungeon{i+1}', gate(*look), folder='signs')
    whole('dungeon', gate('stone', 'horns', 'red'), folder='signs')
    whole('dungeon_event', gate('pink', 'lantern', 'gold'), folder='signs')
    whole('tower', tower('ivory', 'water'), folder='signs')
    whole('tower2', tower('stone', 'violet'), folder='signs')
    whole('tower_0', tower('paper', 'gold', 'star'), folder='signs')
    whole('abyss_0', hole('violet'), folder='signs')
    for i, element in enumerate(ORDER):
        whole(f'tower_{i+1}', tower('paper', dict(Physical='stone', Magical='violet', Fire='red', Thunder='gold', Earth='bark').get(element, element.lower()), ELEMENT_SIGNS[element]), folder='signs')
        whole(f'abyss_{i+1}', hole(GROUNDS[element][0]), folder='signs')
