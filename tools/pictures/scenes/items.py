"""Pictures of precious things: 128 x 128, an ink edge, light from the upper left, readable at 56 pixels."""
from shapes import *

INK = '#16202A'
GOLD, GOLD_LIGHT, GOLD_SHADE = '#E8B545', '#FFF0BE', '#9A661C'

def item(name, body, *gradients):
    metal = [linear('gold', (0, '#FFF0B4'), (0.5, '#F2C04E'), (1, '#B97A24')), linear('silver', (0, '#FFFFFF'), (0.5, '#C9D5E0'), (1, '#7E90A4'))]
    picture('pictures/items/' + name, 128, 128, [*metal, *gradients], body)

def solid(d, fill, width=5):
    """A shape with its ink edge outside."""
    return path(d, INK, stroke=INK, width=2*width) + path(d, fill)
def shine(d, width=4, opacity=0.85):
    return line(d, '#FFFFFF', width, opacity)

# ---------- emblems: small signs around (0, 0), 40 wide, in one colour

EMBLEMS = {
    'sabre': 'M-17,17 L-9,9 L-14,4 L-10,0 L-5,5 C4,-2 12,-10 19,-20 C20,-6 10,6 -1,9 L4,14 L0,18 L-5,13 L-13,21 Z',
    'sword': 'M-19,15 L-11,7 L-16,2 L-12,-2 L-7,3 L12,-16 L20,-20 L16,-12 L-3,7 L2,12 L-2,16 L-7,11 L-15,19 Z',
    'robe': 'M-8,-18 L0,-8 L8,-18 L20,-8 L13,3 L9,0 L11,19 L-11,19 L-9,0 L-13,3 L-20,-8 Z',
    'ring': 'M0,-8 A14,14 0 1 1 -0.1,-8 Z M0,-1 A7,7 0 1 0 0.1,-1 Z M-7,-19 L7,-19 L11,-13 L0,-4 L-11,-13 Z',
    'purse': 'M-8,-18 L8,-18 L4,-10 C16,-4 19,8 14,19 L-14,19 C-19,8 -16,-4 -4,-10 Z',
    'bell': 'M-3,-20 L3,-20 L3,-15 C12,-13 12,-2 14,6 L18,12 L-18,12 L-14,6 C-12,-2 -12,-13 -3,-15 Z M-5,15 L5,15 C4,21 -4,21 -5,15 Z',
    'bowl': 'M-19,-4 L19,-4 C17,8 9,12 7,12 L9,19 L-9,19 L-7,12 C-9,12 -17,8 -19,-4 Z M0,-20 C7,-14 5,-8 0,-8 C-5,-8 -7,-14 0,-20 Z',
    'mask': 'M-17,-17 L-6,-12 L6,-12 L17,-17 C20,0 12,16 0,20 C-12,16 -20,0 -17,-17 Z M-11,-4 L-3,0 C-5,4 -10,3 -11,-4 Z M11,-4 L3,0 C5,4 10,3 11,-4 Z',
    'flame': 'M1,-21 C4,-11 16,-7 15,6 C14,16 6,20 0,20 C-8,20 -16,14 -15,4 C-14,-3 -8,-5 -8,-12 C-4,-9 -3,-6 -3,-3 C1,-8 2,-14 1,-21 Z',
    'balance': 'M0,-19 A19,19 0 0 1 0,19 A9.5,9.5 0 0 1 0,0 A9.5,9.5 0 0 0 0,-19 Z M0,-19 A19,19 0 0 0 0,19 L0,16 A16,16 0 0 1 0,-16 Z',
    'paw': 'M0,-2 C8,-2 14,8 11,14 C8,20 3,16 0,16 C-3,16 -8,20 -11,14 C-14,8 -8,-2 0,-2 Z M-7,-19 C-2,-19 -1,-7 -5,-6 C-10,-6 -12,-18 -7,-19 Z M7,-19 C12,-18 10,-6 5,-6 C1,-7 2,-19 7,-19 Z M-17,-9 C-12,-11 -9,0 -13,2 C-18,3 -21,-7 -17,-9 Z M17,-9 C21,-7 18,3 13,2 C9,0 12,-11 17,-9 Z',
    'stele': 'M-12,-12 C-12,-22 12,-22 12,-12 L12,12 L18,12 L18,19 L-18,19 L-18,12 L-12,12 Z M-6,-9 L6,-9 L6,-5 L-6,-5 Z M-6,-1 L6,-1 L6,3 L-6,3 Z',
    'coin': 'M0,-18 A18,18 0 1 1 -0.1,-18 Z M-6,-6 L-6,6 L6,6 L6,-6 Z',
    'stone': 'M-19,6 L-8,-14 L14,-15 L20,0 L10,15 L-12,16 Z',
    'book': 'M-19,-14 C-12,-18 -5,-17 0,-12 C5,-17 12,-18 19,-14 L19,14 C12,10 5,11 0,16 C-5,11 -12,10 -19,14 Z',
    'shield': 'M0,-19 L17,-13 C18,4 12,14 0,20 C-12,14 -18,4 -17,-13 Z',
    'leaf': 'M-17,17 C-20,-6 -4,-18 19,-19 C19,4 6,18 -10,13 Z',
    'drop': 'M0,-20 C8,-7 14,0 14,7 C14,15 8,20 0,20 C-8,20 -14,15 -14,7 C-14,0 -8,-7 0,-20 Z',
    'spring': 'M-19,-2 C-13,-9 -7,-9 0,-2 C7,5 13,5 19,-2 L19,6 C13,13 7,13 0,6 C-7,-1 -13,-1 -19,6 Z M-10,-13 C-7,-17 7,-17 10,-13 L7,-8 C4,-11 -4,-11 -7,-8 Z M-19,13 C-13,6 -7,6 0,13 C7,19 13,19 19,13 L19,18 L-19,18 Z',
    'flower': 'M0,20 C-14,18 -20,8 -19,-4 C-13,-3 -9,0 -7,4 C-9,-6 -6,-15 0,-20 C6,-15 9,-6 7,4 C9,0 13,-3 19,-4 C20,8 14,18 0,20 Z',
    'star': 'M0,-21 L6,-7 L21,-6 L9,4 L13,19 L0,11 L-13,19 L-9,4 L-21,-6 L-6,-7 Z',
    'sandal': 'M0,-21 C10,-21 13,-11 11,-2 C9,6 11,20 0,21 C-11,20 -9,6 -11,-2 C-13,-11 -10,-21 0,-21 Z M-9,3 C-8,-6 -4,-12 0,-14 C4,-12 8,-6 9,3 L5,3 C4,-4 2,-7 0,-9 C-2,-7 -4,-4 -5,3 Z',
    'tower': 'M-15,-19 L-8,-19 L-8,-13 L-3,-13 L-3,-19 L3,-19 L3,-13 L8,-13 L8,-19 L15,-19 L15,-5 L11,-2 L14,19 L-14,19 L-11,-2 L-15,-5 Z M-4,19 L-4,10 C-4,5 4,5 4,10 L4,19 Z',
    'horns': 'M-20,-19 C-20,-8 -14,-6 -9,-8 L9,-8 C14,-6 20,-8 20,-19 C25,-4 19,4 13,4 C13,12 6,20 0,20 C-6,20 -13,12 -13,4 C-19,4 -25,-4 -20,-19 Z M-9,0 L-2,4 L-6,7 Z M9,0 L2,4 L6,7 Z',
    'banner': 'M-13,-20 L15,-20 L15,16 L1,8 L-13,16 Z',
}
def emblem(name, x, y, size, fill, shadow=None, turn=0):
    """The holes of a sign are cut out by the even-odd rule."""
    drawn = f'd="{EMBLEMS[name]}" fill-rule="evenodd"'
    return place(x, y, 1, (f'<path transform="translate(0 2) scale({size})" {drawn} fill="{shadow}"/>\n' if shadow else '') + f'<path transform="scale({size})" {drawn} fill="{fill}"/>\n', turn=turn)

# ---------- money

def coin(x, y, s, face='url(#gold)', low=GOLD_SHADE, hole=True):
    disc = 'M0,-30 A30,30 0 1 1 -0.1,-30 Z'
    square = solid('M-8,-8 L8,-8 L8,8 L-8,8 Z', '#6B4312', 2.5) if hole else ''
    return place(x, y, s, path('M0,-25 A30,30 0 1 1 -0.1,-25 Z', INK, stroke=INK, width=10) + path('M0,-25 A30,30 0 1 1 -0.1,-25 Z', low) + solid(disc, face, 2.5) +
                 f'<circle cx="0" cy="0" r="22" fill="none" stroke="{low}" stroke-width="3.5"/>\n' + square + shine('M-24,-8 C-21,-16 -16,-21 -8,-24'))

def medal(ribbon, ribbon_shade, sign, face, low, sign_colour):
    return (solid('M30,8 L54,8 L70,50 L50,62 Z', ribbon) + solid('M98,8 L74,8 L58,50 L78,62 Z', ribbon_shade) + shine('M38,16 L54,52', 4, 0.5) +
            solid('M64,42 A36,36 0 1 1 63.9,42 Z', face) + f'<circle cx="64" cy="78" r="28" fill="none" stroke="{low}" stroke-width="4"/>\n' + emblem(sign, 64, 79, 0.92, sign_colour) + shine('M35,70 C38,59 45,52 54,49'))

def tag(fill, shade, cord):
    """A wooden tally on a cord: so far have you come."""
    return (line('M64,26 C58,4 34,4 30,18', INK, 10) + line('M64,26 C58,4 34,4 30,18', cord, 5) + solid('M40,20 L88,20 L100,34 L100,112 L28,112 L28,34 Z', fill) + path('M28,98 L100,98 L100,112 L28,112 Z M88,34 L100,34 L100,112 L88,112 Z', shade, 0.7) +
            circle(64, 32, 6, INK) + emblem('sandal', 62, 74, 1.35, '#FFF6DC', INK) + shine('M36,38 L43,28'))

def money():
    item('item_gold', coin(84, 46, 1.25) + coin(54, 72, 1.6))

    item('item_dia', solid('M34,24 L94,24 L116,52 L64,112 L12,52 Z', '#5FC8F5') + path('M34,24 L94,24 L82,52 L46,52 Z', '#E4FAFF') + path('M34,24 L46,52 L12,52 Z', '#B4EEFF') + path('M94,24 L116,52 L82,52 Z', '#7FD8FA') +
        path('M12,52 L46,52 L64,112 Z', '#7CD4F8') + path('M46,52 L82,52 L64,112 Z', '#A9E9FF') + path('M82,52 L116,52 L64,112 Z', '#2F9AD8') + line('M12,52 L116,52 M34,24 L46,52 L64,112 L82,52 L94,24', '#1F7FBA', 2.5, 0.6) + shine('M42,30 L60,30 M22,50 L32,36', 4.5) +
        path('M98,8 L102,18 L112,22 L102,26 L98,36 L94,26 L84,22 L94,18 Z', '#FFFFFF'))

    # Jade: a ring of stone on a red cord.
    item('item_cash', line('M64,24 L64,8 M64,104 L64,112', INK, 12) + line('M64,24 L64,6 M64,104 L64,112', '#E2452F', 6) + solid('M56,106 L72,106 L76,124 L52,124 Z', '#D84C38', 4) +
        f'<path d="M64,16 A46,46 0 1 1 63.9,16 Z M64,46 A16,16 0 1 0 64.1,46 Z" fill="url(#jade)" stroke="{INK}" stroke-width="6" fill-rule="evenodd"/>\n' +
        line('M92,44 A36,36 0 0 1 78,96', '#1B7A5C', 6, 0.8) + line('M36,80 C32,70 34,60 40,52 M84,38 C80,34 74,32 68,31', '#1F8566', 4, 0.7) + shine('M27,58 C30,42 40,32 52,27', 6), linear('jade', (0, '#B8F5D2'), (0.5, '#4FCF9C'), (1, '#1F9A74')))

    item('item_enhanceStone', solid('M10,78 L36,44 L112,36 L120,62 L94,100 L16,108 Z', '#7389A4') + path('M10,78 L36,44 L112,36 L88,72 Z', '#B9CBDC') + path('M88,72 L112,36 L120,62 L94,100 Z', '#536883') + line('M34,64 L84,59 M28,72 L70,68', '#8FA5BC', 4) + shine('M22,72 L38,50 L72,47', 4.5) +
        path('M82,4 L88,22 L106,24 L92,34 L97,52 L82,41 L67,50 L73,33 L60,22 L77,21 Z', INK, stroke=INK, width=7) + path('M82,4 L88,22 L106,24 L92,34 L97,52 L82,41 L67,50 L73,33 L60,22 L77,21 Z', '#FFD659') + path('M82,18 L86,28 L95,29 L88,34 L82,32 L76,34 L78,28 Z', '#FFFBE4'))

    # Experience: a flask of light.
    item('item_exp', solid('M48,14 L80,14 L80,40 C104,50 112,70 106,90 C100,112 82,118 64,118 C46,118 28,112 22,90 C16,70 24,50 48,40 Z', '#DDF3FA') + path('M25,74 C42,64 60,84 80,74 C92,68 100,70 106,74 C110,104 88,115 64,115 C40,115 20,104 25,74 Z', 'url(#glow)') +
        solid('M44,8 L84,8 L84,20 L44,20 Z', '#B5814E', 4) + emblem('star', 64, 88, 0.95, '#FFFFFF') + circle(44, 74, 4, '#E4FBFF') + circle(84, 96, 3, '#E4FBFF') + shine('M32,76 C31,62 38,54 48,49', 6), linear('glow', (0, '#8FE4FF'), (1, '#2C86D8')))

    item('item_mileage', tag('url(#wood)', '#8A5A24', '#E2452F'), linear('wood', (0, '#F2CD85'), (1, '#D29A48')))
    item('item_free_mileage', tag('url(#blue)', '#1F5A96', '#FFD659'), linear('blue', (0, '#8CCBFF'), (1, '#3C86D0')))
    item('item_cash_mileage', tag('url(#jade)', '#15664C', '#FFD659'), linear('jade', (0, '#8FEBC0'), (1, '#2C9C7F')))
    item('item_dominancePoint', medal('#E2452F', '#A92A1E', 'tower', 'url(#gold)', GOLD_SHADE, '#7A3F10'))
    item('item_worldbossPoint', medal('#8F5BFF', '#5A37C8', 'horns', 'url(#silver)', '#66788E', '#43286E'))
    octagon = 'M44,14 L84,14 L114,44 L114,84 L84,114 L44,114 L14,84 L14,44 Z'
    item('itemId_guildCoin', path(octagon, INK, stroke=INK, width=10) + path(octagon, 'url(#bronze)') + line('M48,24 L80,24 L104,48 L104,80 L80,104 L48,104 L24,80 L24,48 Z', '#7E4420', 4) + emblem('banner', 64, 66, 1.35, '#FFF0D0', '#6B3518') + emblem('star', 65, 56, 0.46, '#C63D2C') + shine('M20,54 L20,47 L46,21', 5),
        linear('bronze', (0, '#FFC794'), (0.5, '#D58748'), (1, '#97501F')))

# ---------- chests, tickets, keys

def chest(wood, wood_low, metal, inside, top):
    """An open chest; `inside` looks out of it."""
    lid = 'M16,54 C14,22 34,10 64,10 C94,10 114,22 112,54 Z'
    return (solid(lid, wood_low) + path('M24,50 C24,28 38,20 64,20 C90,20 104,28 104,50 Z', '#3A2420') + line('M34,52 C33,28 40,16 44,13 M94,52 C95,28 88,16 84,13', metal, 7) + inside +
            solid('M12,62 L116,62 L110,112 L18,112 Z', wood) + path('M15,88 L113,88 L110,112 L18,112 Z', wood_low) + path('M12,62 L116,62 L115,72 L13,72 Z', metal) + path('M26,72 L38,72 L40,112 L28,112 Z M102,72 L90,72 L88,112 L100,112 Z', metal) +
            solid('M52,62 L76,62 L76,82 L64,92 L52,82 Z', metal, 3.5) + (top or circle(64, 75, 5, INK)) + shine('M18,67 L46,67', 4))

def chests():
    pile = coin(42, 52, 0.5) + coin(86, 52, 0.5) + coin(64, 46, 0.62)
    item('item_goldBox', chest('#C8503A', '#93301F', 'url(#gold)', pile, ''))
    block = lambda x, y, s: place(x, y, s, solid('M-26,12 L-14,-12 L20,-16 L28,6 L16,18 L-20,20 Z', '#8FA5BC') + path('M-26,12 L-14,-12 L20,-16 L10,10 Z', '#CBD9E6'))
    item('item_stoneBox', chest('#4F7FB0', '#33587F', 'url(#silver)', block(44, 50, 0.85) + block(84, 48, 0.9), ''))
    bundle = solid('M34,62 C30,42 44,34 64,34 C84,34 98,42 94,62 Z', '#4FB08C') + line('M44,46 C54,54 74,54 84,46', '#2A7A5E', 4) + solid('M58,26 L70,26 L68,38 L60,38 Z', '#4FB08C', 3.5) + coin(92, 54, 0.36)
    item('item_stageBox', chest('#C09058', '#8A6034', '#5E4028', bundle, circle(64, 75, 5, '#FFD659')))
    die = place(64, 44, 1, solid('M-22,-14 L2,-22 L24,-12 L22,14 L-4,22 L-22,10 Z', '#F6EEDC') + path('M-4,-4 L24,-12 L22,14 L-4,22 Z', '#CDBB96') + circle(-13, 3, 4, '#C63D2C') + circle(4, 3, 3, INK) + circle(14, 8, 3, INK) + circle(1, -13, 3.5, INK), turn=8)
    item('item_guildRadeDiceBox', chest('#5B3E8C', '#3C2764', 'url(#gold)', die, emblem('horns', 64, 75, 0.34, INK)))

def ticket(fill, fill_low, sign, chosen):
    """A slip with the inward corners of all our frames."""
    slip = 'M34,12 L94,12 A10,10 0 0 0 104,22 L104,106 A10,10 0 0 0 94,116 L34,116 A10,10 0 0 0 24,106 L24,22 A10,10 0 0 0 34,12 Z'
    out = solid(slip, fill) + path('M24,88 L104,88 L104,106 A10,10 0 0 0 94,116 L34,116 A10,10 0 0 0 24,106 Z', fill_low)
    out += line('M38,20 L90,20 M38,108 L90,108 M32,28 L32,100 M96,28 L96,100', '#FFF0BE', 3, 0.8) + solid('M64,30 A29,29 0 1 1 63.9,30 Z', '#FFF8E6', 3) + emblem(sign, 64, 59, 1.12, fill_low) + line('M46,98 L82,98', '#FFF0BE', 5)
    if chosen: out += place(98, 98, 1, f'<path transform="scale(1.2)" d="{EMBLEMS["star"]}" fill="{INK}" stroke="{INK}" stroke-width="9" stroke-linejoin="round"/>\n<path transform="scale(1.2)" d="{EMBLEMS["star"]}" fill="url(#gold)"/>\n')
    return place(0, 0, 1, out) + shine('M40,27 L54,27', 4)

def tickets():
    kinds = dict(weapon=('#E8694A', '#A8370F', 'sabre'), armor=('#5C9BE0', '#2A5FA6', 'robe'), ring=('#F0B53C', '#9C6410', 'ring'), wallet=('#C98A4E', '#7C4A1C', 'purse'), bell=('#E0A040', '#8A5410', 'bell'), sword=('#8FA0B4', '#4A5A70', 'sword'),
                 alter=('#D8607A', '#922A48', 'bowl'), artifact=('#A86CE0', '#6434A8', 'mask'), activeSkill=('#F07A3A', '#B03A10', 'flame'), passiveSkill=('#4FB8A8', '#1C7468', 'balance'), companion=('#7CC05A', '#3C7A22', 'paw'), stele=('#7C8CA8', '#46546E', 'stele'))
    for kind, (fill, low, sign) in kinds.items():
        item('item_ticket_' + kind, ticket(fill, low, sign, False))
        if kind in ('activeSkill', 'passiveSkill', 'companion', 'stele'): item(f'item_ticket_{kind}PickUp', ticket(fill, low, sign, True))

def key(fill, low, sign, sign_colour):
    shaft = 'M-8,24 L8,24 L8,78 L26,78 L26,90 L16,90 L16,98 L24,98 L24,110 L-8,110 Z'
    head = 'M0,-36 L24,-28 L34,-6 L26,18 L0,28 L-26,18 L-34,-6 L-24,-28 Z'
    return place(44, 43, 0.88, path(shaft + head, INK, stroke=INK, width=11) + path(shaft, fill) + path('M2,24 L8,24 L8,78 L26,78 L26,90 L16,90 L16,98 L24,98 L24,110 L2,110 Z', low, 0.7) + path(head, fill) + path('M0,28 L26,18 L34,-6 L24,-28 L18,-6 L12,12 Z', low, 0.6) +
        solid('M0,-24 A20,20 0 1 1 -0.1,-24 Z', '#FFF8E6', 2.5) + emblem(sign, 0, -4, 0.8, sign_colour, turn=38) + shine('M-27,-8 L-20,-24 L-6,-29', 4), turn=-38)

def keys():
    doors = [('#F0BC48', '#A46C20', 'coin', '#A46C20'), ('#9DB4CC', '#536883', 'stone', '#536883'), ('#F08A5A', '#A8370F', 'book', '#A8370F'), ('#5FC4B0', '#1C7468', 'balance', '#1C7468'), ('#7C9CF0', '#3A4FB0', 'shield', '#3A4FB0'),
             ('#8CCB62', '#3C7A22', 'leaf', '#3C7A22'), ('#C4B4E8', '#6B4FA8', 'drop', '#6B4FA8'), ('#6CBFF0', '#1F6AAE', 'spring', '#1F6AAE'), ('#F2A0C0', '#B0446E', 'flower', '#B0446E')]
    for i, look in enumerate(doors): item(f'item_dungeon_EnterTicket{i+1}', key(*look))
    item('item_dungeon_AllEnterTicket', key('url(#gold)', '#A46C20', 'star', '#C63D2C') + path('M104,14 L108,26 L120,30 L108,34 L104,46 L100,34 L88,30 L100,26 Z', '#FFFFFF'))

def draw():
    money()
    chests()
    tickets()
    keys()
