"""Materials, points, choices and keys: what fills the bag. Precious things stand in items.py."""
from ink import *
import signs
from scenes.items import chest, coin, key, ticket

# ---------- points and blessings

def rosette(fill, low, sign):
    """What an advert lends for a while: a folded fan of paper around a sign."""
    points = [(64 + r*math.cos(a), 62 + r*math.sin(a)) for i in range(24) for a, r in [(2*math.pi*i/24 - math.pi/2, 54 if i % 2 else 46)]]
    folds = ' '.join(f'M{n(64+30*math.cos(a))},{n(62+30*math.sin(a))} L{n(64+46*math.cos(a))},{n(62+46*math.sin(a))}' for a in (2*math.pi*(i+0.5)/12 for i in range(12)))
    return solid(polygon(points), fill) + line(folds, low, 4) + ball(64, 62, 31, '#FFF8E6', 5) + emblem(sign, 64, 62, 1.15, low) + shine('M28,40 C32,30 40,22 50,18', 5)

def points():
    for kind, (colours, low, sign) in dict(atk=('red', '#A8370F', 'sword'), hp=('pink', '#B0305E', 'heart'), heal=('leaf', '#2F6B1F', 'leaf'), gold=('gold', '#9A661C', 'coin'), exp=('water', '#1F5A96', 'star')).items():
        item(f'item_exp_{kind}_ad', rosette(tone(colours), low, sign))

    # More light than the flask holds.
    item('item_extendExp', solid('M46,42 L82,42 C104,52 112,70 106,90 C100,112 82,118 64,118 C46,118 28,112 22,90 C16,70 24,52 46,42 Z', tone('lilac')) + path('M44,46 L84,46 C100,56 107,72 101,89 C96,106 82,112 64,112 C46,112 32,106 27,89 C21,72 28,56 44,46 Z', tone('violet', 'flat')) +
        solid('M40,34 L88,34 L88,45 L40,45 Z', '#FFD659', 4) + path('M50,36 C40,26 54,20 48,8 C62,14 62,22 68,22 C66,14 72,10 78,4 C78,16 90,22 78,36 Z', INK, stroke=INK, width=8) + path('M50,36 C40,26 54,20 48,8 C62,14 62,22 68,22 C66,14 72,10 78,4 C78,16 90,22 78,36 Z', tone('bolt')) +
        emblem('star', 64, 80, 1.05, '#FFFFFF') + spark(100, 22, 11, '#FFF6C8') + spark(26, 24, 9, '#FFF6C8') + shine('M32,80 C31,68 36,60 44,54', 5))

    # The blade is still red from the fire.
    item('item_level', solid('M10,58 L40,54 L108,54 C112,66 100,76 84,78 L84,92 L98,102 L98,114 L30,114 L30,102 L46,92 L46,80 C28,78 14,70 10,58 Z', tone('steel', 'flat')) + path('M46,92 L84,92 L98,102 L98,114 L30,114 L30,102 Z', '#5E7288') + line('M22,62 L100,62', '#FFFFFF', 4) +
        place(62, 40, 1, solid('M-44,-6 L30,-8 L48,2 L30,10 L-44,8 Z', tone('fire', 'flat'), 4), turn=-8) + spark(96, 18, 14, '#FFE27A') + spark(70, 14, 8, '#FFF6C8') + circle(112, 36, 4, '#FFB45E') + circle(48, 18, 3, '#FFB45E'))

    # A sprout that bears a star.
    item('item_perkPoint', stick('M64,112 C62,90 66,74 64,48', '#4F9C3A', 8) + solid('M62,84 C44,92 22,82 14,58 C38,54 58,62 62,84 Z', tone('leaf')) + solid('M66,74 C68,52 88,44 114,48 C110,72 88,84 66,74 Z', tone('leaf')) + line('M24,64 C38,68 52,76 60,82 M106,54 C92,58 78,66 68,73', '#2F6B1F', 3) +
        solid('M26,122 C28,106 44,104 64,104 C84,104 100,106 102,122 Z', tone('bark'), 4) + emblem('star', 64, 28, 1.35, INK) + place(64, 28, 1, path(EMBLEMS['star'], INK, stroke=INK, width=9) + path(EMBLEMS['star'], tone('gold'))))

    # A pinwheel from the festival.
    blade = lambda turn, colour: place(64, 48, 1, solid('M0,0 L0,-42 C20,-42 34,-30 34,-12 L0,0 Z', tone(colour), 4), turn=turn) + place(64, 48, 1, path('M0,-2 L0,-42 L12,-22 Z', '#16202A', 0.22), turn=turn)
    item('item_eventCollectionExp_000', stick('M64,50 L64,120', '#C98A4E', 7) + blade(0, 'pink') + blade(90, 'gold') + blade(180, 'jade') + blade(270, 'water') + ball(64, 48, 8, '#FFF8E6') + circle(62, 46, 3, '#FFFFFF'))

    # Guild: its hall, its pennant, its drum.
    item('itemId_guildExp', solid('M28,70 L100,70 L96,114 L32,114 Z', tone('paper')) + path('M56,114 L56,88 C56,80 72,80 72,88 L72,114 Z', '#7C3A2A') + line('M40,74 L40,112 M88,74 L88,112', '#C8402F', 6) + solid('M6,72 C24,66 38,54 44,38 L84,38 C90,54 104,66 122,72 C104,80 24,80 6,72 Z', tone('water', 'flat')) + line('M34,68 C44,60 50,52 53,42 M64,70 L64,42 M94,68 C84,60 78,52 75,42', '#2C5A96', 3.5) +
        solid('M38,30 L90,30 L86,42 L42,42 Z', '#F2C04E', 4) + stick('M64,28 L64,8', '#8A5A34', 4, 3) + solid('M66,6 L90,12 L66,20 Z', '#D8442F', 3))
    item('itemId_guildPoint', stick('M26,120 L26,14', '#B5814E', 8) + ball(26, 12, 7, tone('gold', 'round')) + solid('M32,20 C54,8 78,32 114,18 C104,34 104,48 116,64 C82,78 56,52 32,66 Z', tone('red')) + line('M36,60 C58,50 80,70 106,62', '#7A1E16', 3.5, 0.6) + emblem('star', 68, 42, 0.95, '#FFE9A6', '#7A1E16'))
    item('itemId_guildBuffEnhance', place(64, 80, 1.08, signs.barrel()) + place(64, 34, 1, path('M0,-32 L24,-6 L11,-6 L11,16 L-11,16 L-11,-6 L-24,-6 Z', INK, stroke=INK, width=9) + path('M0,-32 L24,-6 L11,-6 L11,16 L-11,16 L-11,-6 L-24,-6 Z', tone('gold'))))
    octagon = 'M44,14 L84,14 L114,44 L114,84 L84,114 L44,114 L14,84 L14,44 Z'
    item('itemId_guildBuffCoin', solid(octagon, tone('wood')) + line('M48,24 L80,24 L104,48 L104,80 L80,104 L48,104 L24,80 L24,48 Z', '#5E3A1E', 4) + place(64, 62, 0.66, signs.barrel()) + shine('M20,54 L20,47 L46,21', 5))

# ---------- pages, books, scrolls

def page(paper, low, sign, sign_colour, lines):
    """One leaf out of a book, its lower edge torn."""
    return place(64, 64, 1, solid('M-38,-52 L28,-52 L42,-38 L42,44 L30,52 L20,44 L8,54 L-6,46 L-18,54 L-28,46 L-38,52 Z', paper) + solid('M28,-52 L42,-38 L28,-38 Z', low, 3) + emblem(sign, 2, -10, 1.25, sign_colour) + line('M-24,22 L28,22 M-24,33 L14,33', lines, 4.5) + line('M-30,-44 L16,-44', '#FFFFFF', 4), turn=-7)

def paper():
    item('item_skillPage', page(tone('paper'), '#CDB683', 'flame', '#D8561E', '#B59A6A'))
    item('item_passivePage', page(tone('wind'), '#7CC8A4', 'balance', '#1C7468', '#5FA88A'))
    # A rubbing: ink over stone, the sign stays white.
    item('item_stelePage', place(62, 62, 1, solid('M-40,-50 L40,-50 L40,50 L-40,50 Z', tone('paper')) + path('M-32,-42 L32,-40 L30,14 L33,40 L-28,42 L-33,10 Z', '#2A3640') + emblem('stele', 0, -2, 1.35, '#F3E6C4') + line('M-26,-30 L-14,-34 M16,34 L26,30', '#5A6A76', 4), turn=5) +
        solid('M88,78 C104,74 120,84 118,100 C116,116 96,120 86,110 C78,102 78,84 88,78 Z', tone('night', 'round'), 4) + solid('M96,84 C94,72 104,62 112,68 C118,74 110,80 110,88 Z', tone('wood'), 4))
    item('item_masteryBook', solid('M18,22 L30,12 L108,12 L108,104 L96,116 L18,116 Z', '#F3E6C4') + line('M100,20 L100,110 M105,16 L105,104', '#B59A6A', 2.5) + solid('M18,22 L96,22 L96,116 L18,116 Z', tone('wood')) + path('M18,22 L32,22 L32,116 L18,116 Z', '#5E3A1E') + line('M18,38 L32,38 M18,58 L32,58 M18,80 L32,80 M18,100 L32,100', '#FFE9A6', 4) +
        solid('M44,36 L84,36 L84,100 L44,100 Z', '#FFF3D0', 3) + emblem('sabre', 64, 60, 0.95, '#C63D2C') + line('M52,86 L76,86', '#B5814E', 4.5))
    scroll = solid('M26,30 L94,22 L102,86 L34,96 Z', tone('paper')) + line('M42,46 L80,41 M44,58 L86,53 M46,70 L74,66', '#B59A6A', 4.5)
    roll = lambda x, y, turn: place(x, y, 1, solid('M-42,-9 L42,-9 L42,9 L-42,9 Z', tone('water', 'flat'), 4) + solid('M-52,-6 L-42,-6 L-42,6 L-52,6 Z M42,-6 L52,-6 L52,6 L42,6 Z', '#F2C04E', 4), turn=turn)
    item('item_research_point', scroll + roll(60, 24, -7) + roll(68, 94, -7) + place(90, 66, 1, stick('M22,-44 L4,-6', '#8A5A34', 8) + solid('M10,-10 L-4,-14 C-10,0 -12,10 -16,24 C-4,18 6,8 10,-10 Z', tone('night'), 4)))
    # Two painted scrolls in pieces: a sun over the road, a moon over water.
    piece = 'M16,20 L54,16 C50,30 74,34 72,16 L110,22 L106,60 C120,54 124,78 106,76 L110,110 L70,106 C76,92 50,90 54,106 L18,112 L22,72 C36,78 38,54 20,56 Z'
    item('item_collection_1', solid(piece, '#F6E2B0') + circle(78, 46, 13, '#E2572F') + path('M23,72 C34,62 40,70 50,60 C62,48 70,70 84,66 C92,64 98,72 106,76 L109,108 L71,104 C76,92 50,90 54,104 L20,110 Z', '#6FA07A') + path('M56,92 C50,84 66,80 60,72 L72,72 C80,82 66,86 74,100 C70,92 62,90 56,92 Z', '#F6E2B0') + shine('M22,26 L46,23', 4))
    item('item_collection_2', solid(piece, '#3E5A9C') + circle(46, 42, 15, '#FFF6D0') + circle(52, 38, 12, '#3E5A9C') + path('M22,74 C34,78 36,70 46,74 C58,80 64,70 76,74 C88,80 96,72 106,76 L109,108 L71,104 C76,92 50,90 54,104 L20,110 Z', '#263C70') + line('M30,88 L44,87 M78,86 L98,88 M84,97 L92,98', '#8CB4F0', 4) + circle(84, 34, 2.5, '#FFFFFF') + circle(96, 48, 2, '#FFFFFF') + shine('M22,26 L46,23', 4, 0.6))

# ---------- materials

def crystal(x, y, s, turn, colour, low):
    return place(x, y, s, solid('M0,-46 L16,-28 L13,20 L-13,20 L-16,-28 Z', tone(colour), 4.5) + path('M0,-46 L16,-28 L13,20 L3,20 L4,-26 Z', low, 0.55) + line('M-9,-26 L-7,8', '#FFFFFF', 3.5), turn=turn)

def sand(frame, frame_low, dust, star):
    return (solid('M34,24 L94,24 C94,48 74,54 70,64 C74,74 94,80 94,104 L34,104 C34,80 54,74 58,64 C54,54 34,48 34,24 Z', '#E4F6FC') + path('M42,36 L86,36 C82,48 70,52 66,60 L62,60 C58,52 46,48 42,36 Z M64,72 C72,82 86,86 90,102 L38,102 C42,86 56,82 64,72 Z', dust) + line('M64,58 L64,80', dust, 4) +
            solid('M24,10 L104,10 L104,25 L24,25 Z M24,103 L104,103 L104,118 L24,118 Z', frame) + path('M24,19 L104,19 L104,25 L24,25 Z M24,112 L104,112 L104,118 L24,118 Z', frame_low) + stick('M29,27 L29,101 M99,27 L99,101', frame_low, 4, 3.5) + shine('M42,32 C42,42 48,46 52,51', 4) +
            (place(98, 96, 0.95, path(EMBLEMS['star'], INK, stroke=INK, width=10) + path(EMBLEMS['star'], tone('gold'))) if star else ''))

def materials():
    # A rice cake with a paw print, for good animals.
    item('item_petFood', solid('M8,92 C28,70 96,66 120,84 C108,108 36,118 8,92 Z', tone('leaf')) + line('M20,92 C48,90 84,84 110,86', '#2F6B1F', 3.5) + solid('M64,18 C84,18 106,52 106,76 C106,96 88,100 64,100 C40,100 22,96 22,76 C22,52 44,18 64,18 Z', tone('ivory', 'round')) + emblem('paw', 64, 66, 1.35, '#E0708E') + shine('M42,46 C46,38 50,33 56,29', 5))
    # Blood amber: something old sleeps in it.
    item('item_bloodStone', solid('M38,20 C56,4 92,8 106,30 C122,54 118,88 96,106 C72,122 34,118 18,94 C4,70 16,38 38,20 Z', tone('ember', 'round')) + path('M62,56 C70,38 94,42 90,58 C87,69 72,68 64,70 C56,68 40,69 37,58 C33,42 54,38 62,56 Z M64,72 C76,74 86,88 78,98 C70,98 66,88 64,82 C61,88 56,98 48,98 C42,88 52,74 64,72 Z', '#6A1408') + line('M64,54 L64,96 M61,54 L53,42 M67,54 L75,42', '#6A1408', 5) + shine('M28,58 C31,44 40,32 52,26', 7))
    # An oath stone: a hand lay here, and the stone remembers.
    item('item_guardianStone', solid('M30,112 L22,54 L40,18 L74,8 L102,30 L108,76 L98,112 Z', tone('water')) + path('M74,8 L102,30 L108,76 L98,112 L78,112 L84,40 Z', '#1F5A96', 0.6) + path('M50,92 L44,62 C42,54 52,52 53,60 L54,64 L53,44 C53,36 62,36 62,44 L63,62 L66,42 C67,35 75,36 74,44 L72,66 L78,60 C84,54 90,60 85,67 L72,92 Z', '#EAFBFF') +
        solid('M22,96 C50,106 84,106 108,94 L106,108 C82,118 50,118 26,110 Z', tone('gold', 'flat'), 4) + line('M38,102 L34,112 M56,105 L54,115 M76,105 L76,115 M94,101 L96,110', '#8A5A1A', 4) + shine('M32,54 L45,28', 5))
    # Ginseng, dug out with all its legs.
    item('item_neidanHerb', stick('M62,42 C62,30 56,22 46,14 M64,40 C66,28 74,20 86,14 M63,40 L64,18', '#3C7A22', 4, 3.5) + ''.join(place(x, y, 1, solid('M0,12 C-14,8 -14,-10 0,-16 C14,-10 14,8 0,12 Z', tone('leaf'), 4), turn=t) for x, y, t in ((34, 20, -70), (96, 20, 70), (46, 34, -110), (84, 36, 110))) + ball(64, 12, 7, '#E2452F') + ball(54, 18, 5.5, '#E2452F') + ball(74, 18, 5.5, '#E2452F') +
        solid('M50,42 C58,36 70,36 78,42 C92,56 86,74 78,80 C82,92 96,96 100,112 C88,112 74,106 66,92 C60,106 48,114 34,118 C36,104 46,94 50,82 C40,74 36,56 50,42 Z', tone('earth')) + line('M50,54 L62,56 M76,66 L66,68 M52,72 L60,73', '#7A5432', 3.5) + shine('M48,62 C48,54 51,49 56,46', 4))
    # Quicksilver: it runs together again.
    item('item_alchemyDrop', solid('M58,10 C76,34 104,50 102,78 C100,104 80,112 58,112 C34,112 14,100 16,76 C18,50 44,34 58,10 Z', tone('steel', 'round')) + path('M28,84 C46,72 60,96 90,80 C86,98 74,104 58,104 C42,104 30,98 28,84 Z', '#56697E') + path('M34,88 C48,82 60,98 82,90 C76,98 68,100 58,100 C46,100 38,96 34,88 Z', '#DCE8F2') + ball(106, 106, 9, tone('steel', 'round')) + ball(100, 28, 6, tone('steel', 'round')) + shine('M34,66 C36,52 46,44 54,34', 8))
    item('item_originStone', crystal(36, 82, 0.95, -26, 'jade', '#0F6A50') + crystal(94, 84, 0.85, 26, 'jade', '#0F6A50') + crystal(64, 74, 1.32, 0, 'jade', '#0F6A50') + solid('M12,108 C20,94 34,98 44,92 C56,88 74,88 86,92 C98,96 112,96 118,108 C108,120 24,120 12,108 Z', tone('stone', 'flat'), 4))
    # Dew on a leaf.
    item('item_spiritDew', solid('M8,104 C6,60 40,30 120,30 C116,84 78,118 26,110 Z', tone('leaf')) + line('M14,112 C40,86 72,58 108,38 M50,80 L50,58 M70,64 L74,46 M52,80 L76,86 M74,62 L94,64', '#2F6B1F', 4) + solid('M64,26 C76,46 96,58 94,78 C92,94 78,102 64,102 C50,102 36,94 34,78 C32,58 52,46 64,26 Z', tone('ice', 'round'), 4) + emblem('star', 64, 78, 0.7, '#FFFFFF') + shine('M46,72 C47,62 53,55 58,49', 6) + spark(104, 20, 13))
    smoke = 'M64,56 C50,46 78,38 64,26 C56,18 70,12 66,4'
    item('item_offeringEnhance', line(smoke, INK, 13, 0.5) + line(smoke, '#F1EBDD', 7) + stick('M46,84 L38,40 M64,84 L64,52 M82,84 L90,40', '#C8402F', 5, 3.5) + circle(38, 38, 5, '#FFD659') + circle(90, 38, 5, '#FFD659') + circle(64, 52, 5, '#FFD659') +
        solid('M18,78 L110,78 C110,98 98,108 86,110 L90,120 L38,120 L42,110 C30,108 18,98 18,78 Z', tone('gold')) + path('M18,78 L110,78 L109,88 L19,88 Z', '#9A661C', 0.8) + emblem('flower', 64, 98, 0.5, '#9A661C') + shine('M26,94 C28,99 31,102 35,104', 4))
    item('item_research_time_300', place(64, 64, 0.88, place(-64, -64, 1, sand(tone('wood', 'flat'), '#7C5230', '#EBC592', False))))
    item('item_research_time_3600', sand(tone('gold', 'flat'), '#B97A24', '#F58A2E', True))
    # Half a mask that somebody wore a thousand years ago.
    item('Item_artifactShard', solid('M12,30 L52,44 L72,42 L66,58 L78,70 L64,82 L72,98 L60,112 C30,102 8,70 12,30 Z', tone('violet')) + solid('M92,20 L116,16 C118,36 112,56 102,72 L92,62 L98,48 L88,38 Z', tone('violet'), 4.5) + path('M26,58 L52,68 C48,78 32,76 26,58 Z', INK) + circle(43, 69, 3.5, '#6FF5E4') + line('M34,92 C42,92 48,90 54,86', '#43286E', 4) + line('M18,36 L50,48', '#FFD659', 5) + spark(90, 92, 14, '#E9D6FF') + shine('M18,48 C19,58 22,66 27,74', 4))
    arrows = 'M-26,-4 L-26,-12 L6,-12 L6,-22 L26,-6 L6,-6 L6,-4 Z M26,6 L26,14 L-6,14 L-6,24 L-26,8 L-6,8 L-6,6 Z'
    item('item_altarLevelChangeTicket', stick('M64,24 C60,8 44,4 40,12', '#FFD659', 5, 3.5) + solid('M34,24 L94,24 L102,34 L102,104 L92,116 L36,116 L26,104 L26,34 Z', tone('violet')) + line('M36,36 L92,36 M36,104 L92,104', '#E9D6FF', 4) + place(64, 70, 1.18, path(arrows, '#FFF8E6')) + circle(64, 26, 5, INK))
    item('item_nickname', line('M30,44 C40,4 88,4 98,44', INK, 12) + line('M30,44 C40,4 88,4 98,44', '#D8442F', 5) + solid('M12,40 L116,40 L116,96 L12,96 Z', tone('wood')) + solid('M24,51 L104,51 L104,85 L24,85 Z', '#FFF3D0', 3) + line('M34,62 C42,56 44,76 52,66 C58,60 60,74 68,68 C74,62 78,72 92,64', INK, 5) + circle(22, 46, 3, '#FFE9A6') + circle(106, 46, 3, '#FFE9A6') + solid('M56,98 L72,98 L78,120 L64,114 L50,120 Z', '#D8442F', 4))

# ---------- offerings on the altars, and the essences of the elements

def offerings():
    item('item_altar_1', place(64, 64, 1, stick('M-46,38 L18,-20', '#C98A4E', 11) + solid('M10,-12 C0,-30 14,-50 32,-46 C50,-42 52,-20 38,-10 C28,-2 16,-4 10,-12 Z', tone('red', 'round')) + line('M-50,42 L-38,31', '#7C5230', 12) + line('M-44,36 C-30,44 -34,52 -24,54', '#FFD659', 5) + shine('M18,-24 C18,-32 23,-38 30,-39', 5)))
    item('item_altar_2', solid('M62,32 C82,14 114,34 110,66 C108,94 84,108 66,118 C44,110 16,92 16,64 C16,34 46,16 62,32 Z', tone('pink')) + path('M66,118 C84,108 108,94 110,66 C111,52 105,40 96,33 C104,60 88,92 66,118 Z', '#D8442F', 0.75) + line('M62,34 C52,54 54,84 64,108', '#B0446E', 4) + solid('M62,32 C64,12 86,4 108,10 C102,30 82,38 62,32 Z', tone('leaf'), 4) + shine('M28,62 C28,50 34,42 42,38', 6))
    item('item_altar_3', place(64, 64, 1, solid('M-54,-10 L54,-10 L54,10 L-54,10 Z', tone('leaf', 'flat')) + line('M-30,-9 L-30,9 M30,-9 L30,9', '#2F6B1F', 5) + ''.join(circle(x, 0, 4, INK) for x in (-42, -16, -3, 10, 20, 42)) + solid('M-50,12 C-56,24 -46,30 -52,42 L-40,42 C-36,30 -42,24 -40,12 Z', '#D8442F', 4), turn=-38) + spark(98, 96, 9, '#E6FFD0'))
    item('item_altar_4', coin(64, 62, 1.62, tone('jade'), '#1F6A54') + line('M94,36 L82,50 L90,60 L80,70', INK, 4) + path('M36,84 C44,76 52,90 60,88 C54,98 42,94 36,84 Z', '#1F6A54', 0.7))
    item('item_altar_5', solid('M12,44 L30,26 L116,26 L116,86 L100,104 L12,104 Z', tone('night')) + path('M12,44 L100,44 L100,104 L12,104 Z', '#32465A') + path('M100,44 L116,26 L116,86 L100,104 Z', '#1D2A38') + solid('M24,56 L88,56 L88,92 L24,92 Z', '#131C26', 2) + path('M28,74 C44,66 64,82 84,72 L84,88 L28,88 Z', '#4F74A8') + line('M36,80 L54,81', '#BFE0FF', 4) + place(92, 34, 1, stick('M-6,24 L20,-22', '#C98A4E', 8) + solid('M-1,20 L-12,14 C-18,22 -20,30 -20,36 C-12,34 -4,30 -1,20 Z', '#2A3640', 4)))
    item('item_altar_6', solid('M24,22 C40,8 52,22 64,22 C76,22 90,8 104,22 C116,40 102,58 100,74 C98,92 96,116 84,118 C74,118 78,88 64,88 C50,88 54,118 44,118 C32,116 30,92 28,74 C26,58 12,40 24,22 Z', tone('ivory')) + line('M44,32 C54,38 74,38 84,32', '#BDB5A4', 4) + path('M92,70 L82,62 L88,54 L78,44', 'none', stroke='#8A8070', width=4) + shine('M28,44 C28,36 31,31 36,29', 6))
    item('item_altar_7', place(40, 86, 1.05, stick('M-22,0 L12,0 L16,-5', '#B5814E', 7) + solid('M-36,-15 L-14,-15 L-6,0 L-14,15 L-36,15 L-28,0 Z', tone('red'), 4), turn=-62) + place(74, 42, 1.1, stick('M-24,-4 L-20,0 L8,0', '#B5814E', 7) + solid('M4,-17 L36,0 L4,17 L12,0 Z', tone('steel'), 4), turn=-18) + spark(90, 92, 15, '#FFE9A6'))
    item('item_altar_8', line('M20,18 C40,30 84,8 112,22', INK, 11) + line('M20,18 C40,30 84,8 112,22', '#8A5A34', 6) + line('M62,20 L62,32', '#F3EAFF', 4) + solid('M64,28 C86,30 98,52 96,74 C94,98 80,116 62,116 C44,116 32,98 32,74 C32,50 44,28 64,28 Z', tone('ivory', 'round')) + line('M38,60 C56,74 78,70 92,56 M35,80 C54,92 80,88 94,74 M42,100 C56,106 74,104 86,94 M44,44 C56,52 74,50 84,42', '#C9B8E6', 4) + shine('M42,68 C42,54 48,44 55,39', 5))
    # One glass for each element; its sign swims in it.
    signs = [('ivory', '#5A6A76', 'sabre'), ('violet', '#43286E', 'charm'), ('fire', '#8E2418', 'flame'), ('water', '#1C4F8C', 'drop'), ('wind', '#1D6A50', 'gust'), ('bolt', '#8A5A10', 'bolt'), ('earth', '#5E3A1E', 'peaks')]
    for i, (colour, low, sign) in enumerate(signs):
        item(f'item_element_pay_{i+1:02}', solid('M50,10 L78,10 L78,30 L50,30 Z', tone('wood'), 4.5) + solid('M52,26 L76,26 L76,34 C98,40 110,56 110,76 C110,100 90,118 64,118 C38,118 18,100 18,76 C18,56 30,40 52,34 Z', tone(colour, 'round')) + ball(64, 78, 25, '#FFFDF4', 3) + emblem(sign, 64, 78, 1.0, low) + line('M48,32 L80,32', '#FFD659', 6) + shine('M28,72 C29,60 35,51 44,46', 6))

# ---------- choices: an envelope holds one piece of its rarity, a hand of cards lets you choose

KINDS = dict(skill=('#F07A3A', '#B03A10', 'flame'), passiveSkill=('#4FB8A8', '#1C7468', 'balance'), pet=('#7CC05A', '#3C7A22', 'paw'), stele=('#7C8CA8', '#46546E', 'stele'))

def choices():
    for kind, (fill, low, sign) in KINDS.items():
        item(f'item_{kind}TicketEpic', solid('M22,10 L106,10 L106,118 L22,118 Z', tone('red')) + path('M22,10 L106,10 L106,40 L64,62 L22,40 Z', '#F0604A') + line('M24,42 L64,63 L104,42', '#7A1E16', 4) + line('M30,18 L98,18 M30,110 L98,110', '#FFD659', 4) + ball(64, 68, 25, 'url(#gold)', 5) + emblem(sign, 64, 68, 0.92, low) + path('M58,94 L70,94 L72,108 L64,103 L56,108 Z', '#FFD659') + shine('M29,28 L29,36', 4))
        if kind == 'stele': continue
        card = lambda turn, face, front: place(64, 112, 0.96, solid('M-28,-92 L28,-92 L28,-10 L-28,-10 Z', face, 4.5) + (line('M-20,-84 L20,-84 M-20,-18 L20,-18', '#FFF0BE', 4) + ball(0, -51, 19, '#FFF8E6', 3) + emblem(sign, 0, -51, 0.78, low) if front else emblem('star', -8, -72, 0.5, '#FFF0BE')), turn=turn)
        item(f'item_{kind}SelectTicket', card(-23, low, False) + card(23, low, False) + card(0, fill, True) + spark(108, 16, 13, '#FFE9A6'))

# ---------- what opens a dungeon, and the brooms

def doors():
    scale = 'M16,26 C40,8 88,8 112,26 C122,62 100,96 64,120 C28,96 6,62 16,26 Z'
    item('item_dungeon_BossEnterTicket', solid(scale, tone('teal')) + path('M64,120 C100,96 122,62 112,26 C106,22 99,19 91,16 C98,58 88,92 64,120 Z', '#14566A', 0.75) + line('M32,36 C34,70 48,92 64,102 C80,92 94,70 96,36 M48,34 C49,58 56,72 64,79 C72,72 79,58 80,34 M64,34 L64,54', '#D2FFF4', 4.5) + shine('M23,46 C22,40 23,36 25,32', 5) + spark(104, 100, 13, '#D2FFF4'))
    item('item_dungeon_EventEnterTicket', ticket('#F08AB0', '#B0446E', 'lantern', False))
    item('item_dungeon_Tower2EnterTicket', key('#8F7BE0', '#4A3E96', 'bolt', '#6B4FA8') + spark(106, 26, 14, '#FFE25A'))
    horn = 'M14,56 C34,60 60,54 76,34 C84,24 98,12 116,18 C122,44 106,84 74,100 C48,112 22,98 10,74 Z'
    item('item_dungeon_WorldBossEnterTicket1', solid(horn, tone('earth')) + path('M10,74 C22,98 48,112 74,100 C106,84 122,44 116,18 C104,56 60,92 10,74 Z', '#7A5432', 0.8) + solid('M100,16 C112,10 124,14 122,26 C120,40 112,44 104,40 C96,34 94,22 100,16 Z', '#5E3A1E', 4) + line('M34,58 L32,94 M60,50 L70,100', '#F2C04E', 8) + solid('M6,54 L16,54 L14,76 L4,76 Z', tone('gold'), 4) + shine('M42,58 C54,54 66,47 74,38', 4))
    item('item_dungeon_WorldBossEnterTicket2', solid('M30,66 L54,60 L62,112 L48,104 L38,118 Z', tone('red'), 4) + solid(horn, tone('gold')) + path('M10,74 C22,98 48,112 74,100 C106,84 122,44 116,18 C104,56 60,92 10,74 Z', '#B97A24', 0.8) + solid('M100,16 C112,10 124,14 122,26 C120,40 112,44 104,40 C96,34 94,22 100,16 Z', '#7A3F10', 4) + line('M34,58 L32,94 M60,50 L70,100', '#C63D2C', 8) + circle(50, 76, 6, '#2FE0CF') + solid('M6,54 L16,54 L14,76 L4,76 Z', '#FFF0B4', 4) + shine('M42,58 C54,54 66,47 74,38', 5) + spark(98, 104, 13, '#FFE9A6'))
    for name, colour, low, sign in (('Abyss', 'violet', '#43286E', 'horns'), ('Element', 'steel', '#536883', 'drop'), ('ElementTower', 'fire', '#8E2418', 'flame')):
        item(f'item_dungeon_{name}Sweep', place(64, 64, 1, stick('M0,-54 L0,4', '#C98A4E', 9) + solid('M-10,-2 L10,-2 C16,14 34,28 36,54 L24,50 L14,58 L2,50 L-10,58 L-20,50 L-34,54 C-32,28 -16,14 -10,-2 Z', tone(colour)) + line('M-8,20 L-16,44 M2,22 L2,42 M10,20 L20,42', low, 4) + solid('M-13,-4 L13,-4 L14,6 L-14,6 Z', '#D8442F', 4), turn=34) + ball(96, 32, 19, '#FFF8E6', 4) + emblem(sign, 96, 32, 0.72, low))

# ---------- the shop: chests by rank, gifts, heaps of jade, passes

# Wood, its shade, metal; how many things adorn the lid.
RANKS = dict(common=('#B5814E', '#7C5230', 'bark'), uncommon=('#5FA04A', '#36702A', 'steel'), rare=('#3E8FD8', '#235C9A', 'steel'), elite=('#8A68E8', '#5436A8', 'steel'), hero=('#E0609F', '#A03468', 'gold'), epic=('#D84A32', '#96281A', 'gold'), legend=('#F2B83A', '#B0761C', 'red'), myth=('#2C3C5C', '#18243C', 'teal'))

def closed(rank, wood, low, metal):
    lid, body = 'M12,58 C12,28 30,18 64,18 C98,18 116,28 116,58 Z', 'M14,58 L114,58 L109,112 L19,112 Z'
    out = ''
    if rank > 5: out += solid('M38,24 L34,4 L50,14 L64,1 L78,14 L94,4 L90,24 Z', tone('gold' if rank == 7 else 'red'), 4)
    out += solid(lid, wood) + path('M84,20 C104,26 116,36 116,58 L96,58 C98,42 94,30 84,20 Z', low) + solid(body, wood) + path('M17,86 L111,86 L109,112 L19,112 Z', low)
    strap = 'M26,56 C26,38 30,28 38,22 L50,19 C42,28 39,40 39,56 Z M102,56 C102,38 98,28 90,22 L78,19 C86,28 89,40 89,56 Z M27,60 L39,60 L42,110 L31,110 Z M101,60 L89,60 L86,110 L97,110 Z'
    out += path(strap, tone(metal), stroke=INK, width=3) + solid('M12,52 L116,52 L116,64 L12,64 Z', tone(metal, 'flat'), 3.5)
    if rank > 3: out += solid('M14,98 L30,112 L19,112 Z M114,98 L98,112 L109,112 Z', tone(metal), 3) + ''.join(ball(x, 58, 3.5, tone('red' if metal != 'red' else 'gold', 'round'), 2.5) for x in (24, 104))
    lock = solid('M51,50 L77,50 L77,74 L64,84 L51,74 Z', tone('gold' if metal != 'red' else 'paper'), 4)
    return out + lock + (place(64, 64, 1, solid('M0,-11 L9,0 L0,11 L-9,0 Z', tone('red' if rank < 7 else 'teal'), 3)) if rank > 4 else circle(64, 62, 4.5, INK) + path('M62,64 L66,64 L68,74 L60,74 Z', INK)) + shine('M22,46 C24,36 28,30 33,27', 5)

def gift(paper, low, ribbon):
    return solid('M18,58 L110,58 L106,116 L22,116 Z', paper) + path('M78,58 L110,58 L106,116 L76,116 Z', low) + solid('M12,40 L116,40 L116,60 L12,60 Z', paper) + path('M80,42 L114,42 L114,58 L80,58 Z', low) + path('M54,42 L74,42 L74,114 L54,114 Z', ribbon, stroke=INK, width=3) + \
        solid('M64,38 C44,40 24,34 26,20 C28,6 50,12 64,36 C78,12 100,6 102,20 C104,34 84,40 64,38 Z', ribbon, 4.5) + path('M58,32 C46,34 34,30 35,22 C38,16 50,22 58,32 Z M70,32 C82,34 94,30 93,22 C90,16 78,22 70,32 Z', INK, 0.35) + ball(64, 37, 7, ribbon) + shine('M20,47 L42,47', 4)

def jade_ring(x, y, s):
    return place(x, y, s, f'<path d="M0,-30 A30,30 0 1 1 -0.1,-30 Z M0,-11 A11,11 0 1 0 0.1,-11 Z" fill="{tone("jade")}" stroke="{INK}" stroke-width="{5/s:.3g}" fill-rule="evenodd"/>\n' + shine('M-22,-8 C-19,-16 -14,-20 -8,-22', 5))

def shop():
    for rank, (name, look) in enumerate(RANKS.items()): item('chest_' + name, closed(rank, *look))
    for name, look in dict(green=('#7CC05A', '#4F8A36', '#FFD659'), gold=('#F2C04E', '#C08428', '#D8442F'), red=('#D8442F', '#9C2A1E', '#FFE9A6'), pink=('#FF9BC8', '#CC6494', '#6FD8C0')).items(): item('gift_' + name, gift(*look))
    item('jade_1', jade_ring(64, 64, 1.6))
    item('jade_5', jade_ring(46, 46, 1.15) + jade_ring(80, 80, 1.3))
    item('jade_10', jade_ring(64, 38, 1.05) + jade_ring(38, 84, 1.1) + jade_ring(88, 84, 1.1))
    bowl = solid('M14,70 L114,70 C112,96 96,108 84,110 L88,120 L40,120 L44,110 C32,108 16,96 14,70 Z', tone('wood')) + line('M20,82 C48,90 80,90 108,82', '#5E3A1E', 4)
    item('jade_30', ''.join(jade_ring(x, y, 0.72) for x, y in ((34, 58), (94, 58), (64, 52), (48, 32), (80, 32))) + bowl + shine('M24,78 C26,90 32,98 40,102', 4))
    rings = jade_ring(40, 50, 0.62) + jade_ring(88, 50, 0.62) + jade_ring(64, 44, 0.74)
    item('jade_50', chest('#7C5230', '#52331C', 'url(#silver)', rings, ''))
    item('jade_100', chest('#C63D2C', '#8E2419', 'url(#gold)', rings + jade_ring(50, 24, 0.5) + jade_ring(80, 22, 0.5), place(64, 74, .8, path('M0,-10 L8,0 L0,10 L-8,0 Z', '#2FE0CF', stroke=INK, width=3))) + spark(112, 18, 14, '#FFF6C8') + spark(16, 24, 11, '#D6FFEC'))
    for name, look in dict(battle=('#E8694A', '#A8370F', 'sabre'), dungeon=('#5C9BE0', '#2A5FA6', 'tower'), event=('#F08AB0', '#B0446E', 'lantern'), royal=('#E8B545', '#9A661C', 'star'), costume=('#4FB8A8', '#1C7468', 'robe'), boost=('#8F7BE0', '#4A3E96', 'bolt')).items():
        item('pass_' + name, place(64, 64, 1, place(-64, -64, 1, ticket(*look, False)), turn=-9) + (spark(108, 20, 14, '#FFF6C8') if name == 'royal' else ''))
    item('no_adverts', solid('M20,52 L48,48 L104,18 L104,104 L48,78 L20,74 Z', tone('water')) + solid('M34,76 L52,78 L58,108 L42,108 Z', tone('wood'), 4) + line('M48,50 L48,76', '#1F5A96', 4) + line('M20,20 L108,108', INK, 21) + line('M20,20 L108,108', '#E2452F', 12) + shine('M28,58 L44,55', 4))
    item('calendar', solid('M16,24 L112,24 L112,114 L16,114 Z', tone('paper')) + path('M16,24 L112,24 L112,50 L16,50 Z', '#D8442F') + line('M16,50 L112,50', INK, 4) + line('M38,14 L38,34 M90,14 L90,34', INK, 12) + line('M38,15 L38,33 M90,15 L90,33', '#F2C04E', 5) + ''.join(path(f'M{x},{y} L{x+14},{y} L{x+14},{y+12} L{x},{y+12} Z', '#CDB683') for y in (60, 78, 96) for x in (26, 47, 68, 89) if (x, y) != (89, 96)) + emblem('star', 96, 100, 0.74, '#D8442F') + shine('M24,32 L30,32', 4))

def draw():
    points()
    paper()
    materials()
    offerings()
    choices()
    doors()
    shop()
