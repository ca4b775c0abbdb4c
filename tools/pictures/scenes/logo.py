"""The game's name as the title screen shows it, in Latin letters and in Korean. The sister edition has a seal."""
from shapes import *

RING = 'M22 154A118 122 0 0 1 258 154A118 122 0 0 1 22 154ZM62 146A88 96 0 0 0 238 146A88 96 0 0 0 62 146Z'
LATIN = ('M285 94L315 90Q310 114 310 170C310 202 346 202 346 170Q346 118 341 94L363 90Q357 114 357 170C357 230 290 230 290 170Q290 114 285 94Z'
         'M376 153A46 63 0 0 1 468 153A46 63 0 0 1 376 153ZM398 151A27 51 0 0 0 452 151A27 51 0 0 0 398 151Z'
         'M479 94L509 90Q503 153 508 212L480 215Q485 153 479 94ZM502 91C568 86 568 158 522 162C540 180 556 214 582 226C550 230 536 216 526 194C518 176 512 168 502 164V152C542 152 538 104 502 105Z'
         'M566 94L598 90L623 176L645 94L663 91L622 218L612 216Z'
         'M692 88L706 86L751 215L718 212L706 180L680 184L669 212L650 215ZM684 172L702 169L692 130Z'
         'M758 94L786 90L834 168Q834 114 829 94L850 90Q844 153 846 218L836 216L775 132Q775 192 781 212L758 215Q765 153 758 94Z'
         'M867 94L936 88L932 116Q922 103 892 104V145L920 140L918 164Q908 155 892 156V201Q924 202 938 184L940 216L867 215Q873 153 867 94Z')

def across(x, y, end, thick=21):
    """A stroke from left to right, as a brush leaves it: narrow where it begins, with a drop at its end."""
    return f'M{x} {y+3}L{end-14} {y}L{end-8} {y-7}L{end+3} {y+8}L{end-4} {y+thick+1}L{x+2} {y+thick-2}Z'
def down(x, y, end, thick=25):
    return f'M{x-5} {y+3}L{x+9} {y-6}L{x+thick} {y+5}Q{x+thick-4} {(y+end)//2} {x+thick-1} {end-5}L{x+3} {end}Q{x+5} {(y+end)//2} {x-5} {y+3}Z'

KOREAN = (
    # kwo: a k over a u, with an eo beside them
    across(294, 58, 416) + f'M394 60L419 63C421 92 410 114 394 128L372 123C388 104 396 86 394 60Z' + across(300, 92, 398, 18) + across(282, 140, 426) + down(330, 152, 222, 23) +
    across(380, 178, 444, 18) + down(440, 50, 230) +
    # be: a b, then an e
    down(500, 62, 204, 23) + down(564, 62, 204, 23) + across(512, 112, 572, 18) + across(512, 180, 572, 19) + across(590, 118, 634, 18) + down(628, 56, 222, 23) + down(672, 48, 230) +
    # in: a ring beside an i, over an n
    'M730 104A46 44 0 0 1 822 104A46 44 0 0 1 730 104ZM753 103A23 27 0 0 0 799 103A23 27 0 0 0 753 103Z' + down(858, 46, 170) + down(760, 166, 216, 23) + across(766, 200, 888, 22))

SWORD = '<g transform="translate(112,222) rotate(3.2)">'
BLADE = 'M122 -9H796L838 6L122 9Z'
GUARD = 'M108 -24C120 -20 124 -8 124 0C124 8 120 20 108 24C112 10 112 -10 108 -24Z'

def seal(x, y):
    """A mountain under the moon, as a stamp leaves it."""
    return place(x, y, 1, path('M-36,-36 H36 V36 H-36 Z', '#0A161F') + path('M-30,-30 L30,-31 L31,29 L-29,31 Z', '#C63D2C') +
                 path('M-22,20 L-6,-8 L2,4 L10,-4 L22,20 Z', '#FBE3A0') + circle(10, -16, 7, '#FBE3A0'))

def title(name, letters, isSister):
    out = f'<g stroke="#0A161F" stroke-width="20" stroke-linejoin="round" fill="#0A161F"><path d="{RING}"/><path d="{letters}"/>{SWORD}<path d="M0 -8H112V8H0Z{GUARD}{BLADE}"/></g></g>'
    out += f'<path d="{RING}" fill="url(#gold)"/><path d="{letters}" fill="url(#gold)"/>'
    out += (SWORD + '<path d="M0 -8H112V8H0Z" fill="#C63D2C"/><path d="M14 -8L26 8M32 -8L44 8M50 -8L62 8M68 -8L80 8M86 -8L98 8" stroke="#FBE3A0" stroke-width="3"/>' +
            f'<path d="{GUARD}" fill="#FBE3A0"/><path d="{BLADE}" fill="url(#steel)"/><path d="M124 0H828" stroke="#FFFFFF" stroke-width="2"/></g>')
    if isSister: out += seal(916, 44)
    gold = ('<linearGradient id="gold" x1="0" y1="30" x2="0" y2="290" gradientUnits="userSpaceOnUse"><stop offset="0" stop-color="#FFF3C9"/>'
            '<stop offset="0.45" stop-color="#F2C865"/><stop offset="1" stop-color="#B97C26"/></linearGradient>')
    picture(f'pictures/title/img_Main_title_{name}', 980, 330, [gold, linear('steel', (0, '#DDF3EC'), (1, '#8FD9C3'), x=1, y=0)], out)

def draw():
    title('02', KOREAN, True)
    title('03', LATIN, True)
    title('04', KOREAN, False)
    title('05', LATIN, False)
