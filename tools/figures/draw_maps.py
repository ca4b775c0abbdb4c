#!/usr/bin/env python3
"""Draws the maps' layers. Shapes that repeat (peaks, pines, grass, stones, lamps) are functions here,
because the game's SVG reader has no <use>. Add a map by combining them; the colours are in its README.

    draw_maps.py     writes the SVG files and map.json of every map in content/maps/
"""
import math, os, random
B=os.path.dirname(os.path.abspath(__file__))+'/../../content/maps/'
from pose import text

def f(v): return f'{v:.0f}'
def svg(path,w,h,defs,body):
    os.makedirs(os.path.dirname(B+path),exist_ok=True)
    d='<defs>\n'+'\n'.join('  '+x for x in defs)+'\n</defs>\n' if defs else ''
    open(B+path,'w').write(f'<svg xmlns="http://www.w3.org/2000/svg" width="{w}" height="{h}" viewBox="0 0 {w} {h}">\n{d}{body.strip()}\n</svg>\n')
# Gradients: stops are (place, colour, opacity). Percent signs matter, see the README.
def lin(id,stops,x2=0,y2=1):
    return f'<linearGradient id="{id}" x1="0%" y1="0%" x2="{x2*100}%" y2="{y2*100}%">'+''.join(f'<stop offset="{o}" stop-color="{c}" stop-opacity="{a}"/>' for o,c,a in stops)+'</linearGradient>'
def rad(id,stops):
    return f'<radialGradient id="{id}" cx="50%" cy="50%" r="50%">'+''.join(f'<stop offset="{o}" stop-color="{c}" stop-opacity="{a}"/>' for o,c,a in stops)+'</radialGradient>'
def smooth(p):
    """A soft curve through points."""
    out=f'M{f(p[0][0])},{f(p[0][1])}'
    for i in range(len(p)-1):
        a,b,c,d=p[max(0,i-1)],p[i],p[i+1],p[min(len(p)-1,i+2)]
        out+=f' C{f(b[0]+(c[0]-a[0])/6)},{f(b[1]+(c[1]-a[1])/6)} {f(c[0]-(d[0]-b[0])/6)},{f(c[1]-(d[1]-b[1])/6)} {f(c[0])},{f(c[1])}'
    return out
def wrapped(w,x,half,draw):
    """Draws a thing again at the other edge, so that the layer joins itself."""
    out=draw(x)
    if x-half<0: out+=draw(x+w)
    if x+half>w: out+=draw(x-w)
    return out
def peak(x,w,h,base,fill,shade,seed):
    """A steep karst mountain with a shaded side; each seed gives another one."""
    r=random.Random(seed); k=lambda: r.uniform(-0.05,0.05)
    L=[(-0.5,0),(-0.40+k(),0.30),(-0.33+k(),0.52),(-0.25+k(),0.72),(-0.17+k(),0.90),(-0.03,1.0),(0.12+k(),0.94),(0.2+k(),0.76),(0.30+k(),0.56),(0.36+k(),0.30),(0.5,0)]
    p=[(x+a*w,base-b*h) for a,b in L]
    core=[p[5],(x+0.02*w,base-0.84*h),(x-0.05*w,base-0.62*h),(x+0.04*w,base-0.4*h),(x-0.02*w,base-0.2*h),(x+0.06*w,base)]
    s=smooth(p)+' Z'
    sh=smooth(p[5:])+' L'+' L'.join(f'{f(a)},{f(b)}' for a,b in core[::-1])+' Z'
    return f'<path d="{s}" fill="{fill}"/>\n<path d="{sh}" fill="{shade}"/>\n'
def cloud(x,y,s,fill,op=1):
    return f'<path transform="translate({f(x)} {f(y)}) scale({s:.2f})" d="M-150,0 C-140,-22 -104,-22 -92,-12 C-84,-42 -30,-50 -12,-26 C6,-52 62,-44 66,-16 C92,-30 136,-18 150,0 C110,8 60,4 20,7 C-30,10 -90,4 -150,0 Z" fill="{fill}" fill-opacity="{op}"/>\n'
def pine(x,y,s,leaf,shade,light,bark,flip=1):
    """A bent pine with flat cushions of needles."""
    pads=[(-58,-150,1.0),(46,-190,1.05),(-24,-238,0.95),(30,-276,0.7)]
    pad='M-62,8 C-70,-8 -50,-22 -34,-18 C-26,-36 8,-38 18,-24 C34,-34 62,-20 60,-4 C70,4 56,14 40,11 C10,16 -40,16 -62,8 Z'
    low='M-62,8 C-64,2 -62,-2 -56,-4 C-30,4 30,4 60,-3 C70,4 56,14 40,11 C10,16 -40,16 -62,8 Z'
    o=f'<g transform="translate({f(x)} {f(y)}) scale({s*flip:.2f} {s:.2f})">\n  <path d="M-16,4 C-8,-50 -26,-100 -6,-150 C4,-190 -8,-220 8,-270 L18,-268 C8,-220 20,-190 10,-150 C0,-100 18,-50 18,4 Z M-4,-120 L-50,-146 L-46,-152 L2,-134 Z M4,-160 L44,-188 L48,-180 L10,-146 Z" fill="{bark}"/>\n'
    for px,py,k in pads:
        o+=f'  <path transform="translate({px} {py}) scale({k})" d="{pad}" fill="{leaf}"/>\n  <path transform="translate({px} {py}) scale({k})" d="{low}" fill="{shade}"/>\n  <path transform="translate({px} {py}) scale({k})" d="M-30,-14 C-20,-28 4,-30 14,-20" fill="none" stroke="{light}" stroke-width="4" stroke-linecap="round"/>\n'
    return o+'</g>\n'
def tuft(x,y,s,c,c2):
    return f'<path transform="translate({f(x)} {f(y)}) scale({s:.2f})" d="M-20,4 C-18,-8 -24,-18 -32,-26 C-18,-20 -12,-12 -10,-4 C-10,-18 -12,-30 -16,-42 C-4,-30 0,-16 0,-4 C2,-16 8,-28 18,-36 C14,-24 12,-12 12,-2 C16,-10 24,-16 32,-18 C26,-10 22,-4 20,4 Z" fill="{c}"/>\n<path transform="translate({f(x)} {f(y)}) scale({s:.2f})" d="M0,2 C2,-14 8,-26 16,-33 C13,-22 12,-12 12,2 Z" fill="{c2}"/>\n'
def stone(x,y,s,a,b,c):
    return f'<g transform="translate({f(x)} {f(y)}) scale({s:.2f})"><path d="M-30,6 C-34,-8 -20,-20 -4,-20 C16,-22 32,-10 31,5 C20,11 -20,12 -30,6 Z" fill="{a}"/><path d="M-30,6 C-32,0 -31,-5 -28,-9 C-14,0 14,2 31,3 L31,5 C20,11 -20,12 -30,6 Z" fill="{b}"/><path d="M-16,-14 C-8,-18 4,-18 12,-15" fill="none" stroke="{c}" stroke-width="3" stroke-linecap="round"/></g>\n'

# ---------- road by day
svg('road/sky.svg',1080,960,[lin('sky',[(0,'#9CC4C6',1),(0.5,'#CFE0D2',1),(0.85,'#F3E9D2',1),(1,'#F3E9D2',1)]),rad('sun',[(0,'#FFFBEA',1),(0.28,'#FFF6DA',0.95),(0.34,'#FFF0C8',0.45),(1,'#FFF0C8',0)])],
 '<rect x="0" y="0" width="1080" height="960" fill="url(#sky)"/>\n<circle cx="800" cy="300" r="240" fill="url(#sun)"/>\n'+cloud(250,250,1.5,'#FBF5E6',0.75)+cloud(860,420,1.15,'#FBF5E6',0.7)+cloud(520,140,0.9,'#FBF5E6',0.55)+cloud(120,470,1.0,'#FBF5E6',0.6))
W=1620; r=random.Random(5); b=''
for i,(x,w,h) in enumerate([(120,300,330),(430,240,250),(640,330,420),(930,250,280),(1160,310,370),(1430,280,300),(300,220,190),(800,220,200),(1310,200,200)]):
    b+=wrapped(W,x,w/2,lambda q:peak(q,w,h,520,'url(#far)','url(#far_shade)',i))
b+=f'<rect x="0" y="330" width="{W}" height="190" fill="url(#mist)"/>\n'
svg('road/peaks.svg',W,520,[lin('far',[(0,'#93B5B4',1),(1,'#DCE3D0',1)]),lin('far_shade',[(0,'#7FA3A6',1),(1,'#D6DECB',1)]),lin('mist',[(0,'#F3E9D2',0),(0.75,'#F3E9D2',0.95),(1,'#F3E9D2',1)])],b)
W=2160; b=''
for i,(x,w,h) in enumerate([(200,620,210),(700,520,150),(1150,700,230),(1720,640,180),(2060,420,140)]):
    b+=wrapped(W,x,w/2,lambda q:peak(q,w,h,360,'url(#hill)','url(#hill_shade)',20+i))
def pavilion(x,y,s):
    return f'''<g transform="translate({x} {y}) scale({s})">
  <path d="M-52,0 L-52,-56 L-44,-56 L-44,0 Z M44,0 L44,-56 L52,-56 L52,0 Z M-16,0 L-16,-56 L-10,-56 L-10,0 Z M14,0 L14,-56 L20,-56 L20,0 Z" fill="#8F5444"/>
  <path d="M-60,0 L60,0 L66,12 L-66,12 Z" fill="#A9A48C"/>
  <path d="M-92,-50 C-60,-58 -40,-74 -26,-92 L26,-92 C40,-74 60,-58 92,-50 C70,-46 -70,-46 -92,-50 Z" fill="#557A74"/>
  <path d="M0,-92 L26,-92 C40,-74 60,-58 92,-50 C70,-47 30,-46 8,-46 C14,-62 10,-78 0,-92 Z" fill="#43635F"/>
  <path d="M-46,-92 C-24,-98 -12,-112 -4,-130 L4,-130 C12,-112 24,-98 46,-92 C30,-89 -30,-89 -46,-92 Z" fill="#557A74"/>
  <circle cx="0" cy="-134" r="6" fill="#D9B56A"/>
</g>
'''
b+=pavilion(1130,146,0.9)
for x,y,s,fl in [(960,196,0.42,1),(1290,190,0.46,-1),(230,170,0.4,1),(330,196,0.34,-1),(1700,196,0.42,1),(1790,214,0.34,-1)]:
    b+=pine(x,y,s,'#6F9483','#587C70','#9DBDA5','#7A6A58',fl)
b+=f'<rect x="0" y="200" width="{W}" height="160" fill="url(#mist)"/>\n'
svg('road/hills.svg',W,360,[lin('hill',[(0,'#86A890',1),(1,'#C5D0B0',1)]),lin('hill_shade',[(0,'#73967F',1),(1,'#BFCBA9',1)]),lin('mist',[(0,'#EFE6CC',0),(0.8,'#EFE6CC',0.85),(1,'#EFE6CC',0.95)])],b)
# trees and wayside things that stand behind the field
b='';r=random.Random(8)
p=[(x,330+14*math.sin(2*math.pi*x/W*3)+9*math.sin(2*math.pi*x/W*7+1)) for x in range(0,W+1,90)]
b+=smooth(p)+f' L{W},420 L0,420 Z'; b=f'<path d="{b}" fill="#8FA676"/>\n'
for x,s,fl in [(130,1.0,1),(420,0.72,-1),(980,0.9,-1),(1240,1.12,1),(1900,0.82,1)]:
    b+=wrapped(W,x,120*s,lambda q:pine(q,344,s,'#5B8069','#456555','#8FB08C','#6B5545',fl))
def shrine(x,y):
    return f'''<g transform="translate({x} {y})">
  <path d="M-34,0 L34,0 L28,-16 L-28,-16 Z" fill="#9A9886"/><path d="M4,0 L34,0 L28,-16 L8,-16 Z" fill="#7E7D70"/>
  <path d="M-11,-16 L11,-16 L9,-66 L-9,-66 Z" fill="#A8A693"/><path d="M2,-16 L11,-16 L9,-66 L3,-66 Z" fill="#84836F"/>
  <path d="M-25,-66 L25,-66 L22,-100 L-22,-100 Z" fill="#A8A693"/><path d="M-12,-72 L12,-72 L12,-94 L-12,-94 Z" fill="#F2C766"/>
  <path d="M-44,-96 C-26,-102 -12,-114 -5,-128 L5,-128 C12,-114 26,-102 44,-96 C28,-92 -28,-92 -44,-96 Z" fill="#7E8E80"/><path d="M0,-128 L5,-128 C12,-114 26,-102 44,-96 C30,-93 14,-92 6,-92 C10,-104 6,-118 0,-128 Z" fill="#667568"/>
</g>
'''
b+=shrine(720,352)+shrine(1560,352)
x0=1620 # a fence
for i in range(5): b+=f'<path d="M{x0+i*52},352 L{x0+i*52+2},300 L{x0+i*52+12},300 L{x0+i*52+12},352 Z" fill="#9A7B5A"/>\n'
b+=f'<path d="M{x0-14},312 L{x0+236},308 L{x0+236},318 L{x0-14},322 Z M{x0-14},332 L{x0+236},330 L{x0+236},339 L{x0-14},341 Z" fill="#B08F68"/>\n'
for i in range(26): 
    x=r.uniform(40,W-40); b+=tuft(x,r.uniform(350,372),r.uniform(0.5,0.9),'#7F9A66','#A4B983')
svg('road/trees.svg',W,420,[],b)
# ground: the road fills the field
b=f'<rect x="0" y="0" width="{W}" height="1120" fill="url(#ground)"/>\n'
top=[(x,46+8*math.sin(2*math.pi*x/W*4)+5*math.sin(2*math.pi*x/W*9)) for x in range(0,W+1,90)]
bot=[(x,640+14*math.sin(2*math.pi*x/W*3+2)+8*math.sin(2*math.pi*x/W*8)) for x in range(0,W+1,90)]
b+=f'<path d="{smooth(top)} L{W},1120 L0,1120 Z" fill="url(#road)"/>\n'
b+=f'<path d="{smooth(bot)} L{W},1120 L0,1120 Z" fill="url(#grass)"/>\n'
for i in range(46):
    x=r.uniform(150,W-150); y=r.uniform(90,600); w=r.uniform(60,140)*(0.6+y/700); c=r.choice(['#CDB48A','#E2CFA6','#C4AA80'])
    b+=f'<path d="M{f(x-w)},{f(y)} C{f(x-w/2)},{f(y-w*0.07)} {f(x+w/2)},{f(y-w*0.05)} {f(x+w)},{f(y+2)} C{f(x+w/2)},{f(y+w*0.06)} {f(x-w/2)},{f(y+w*0.07)} {f(x-w)},{f(y)} Z" fill="{c}" fill-opacity="0.6"/>\n'
for y,a in [(200,9),(238,9),(440,14),(500,14)]:
    q=[(x,y+a*math.sin(2*math.pi*x/W*2+y)) for x in range(0,W+1,120)]
    b+=f'<path d="{smooth(q)}" fill="none" stroke="#BFA47A" stroke-width="{f(6+y/70)}" stroke-opacity="0.45" stroke-linecap="round"/>\n'
for i in range(20):
    y=r.choice([r.uniform(60,120),r.uniform(560,630),r.uniform(120,560)]); b+=stone(r.uniform(50,W-50),y,0.25+y/1400,'#B9AE96','#94897A','#E6DDC6')
for i in range(30): b+=tuft(r.uniform(50,W-50),r.uniform(46,64),r.uniform(0.5,0.8),'#8FA570','#B2C28C')
for i in range(34):
    y=r.uniform(650,1080); b+=tuft(r.uniform(50,W-50),y,0.8+y/1300,'#58764A','#94AC74')
for i in range(70):
    y=r.uniform(670,1090); x=r.uniform(20,W-20); c=r.choice(['#F3E9D2','#E3B452','#E9A58E'])
    b+=f'<circle cx="{f(x)}" cy="{f(y)}" r="{f(3+y/260)}" fill="{c}"/>\n'
svg('road/ground.svg',W,1120,[lin('ground',[(0,'#9DB07E',1),(1,'#7E9766',1)]),lin('road',[(0,'#DCC79C',1),(1,'#D0B88C',1)]),lin('grass',[(0,'#8DA36E',1),(1,'#5E7A52',1)])],b)
# front: passes before the fighters' feet, quicker than the ground
b=''
for i in range(9): 
    x=120+i*240+r.uniform(-50,50); b+=tuft(x,196+r.uniform(-10,6),r.uniform(2.0,3.2),'#4F6E4C','#6C8C5C')
b+=stone(900,190,2.0,'#8D8A78','#6E6B60','#B7B39C')+stone(1800,196,1.5,'#8D8A78','#6E6B60','#B7B39C')
svg('road/front.svg',W,220,[],b)
field=dict(top=900,bottom=1400)
open(B+'road/map.json','w').write(text(dict(field=field,light='#FFFFFF',shadow='#4A3A22',layers=[
 dict(picture='sky',y=0,speed=0),dict(picture='peaks',y=330,speed=0.08),dict(picture='hills',y=520,speed=0.2),dict(picture='trees',y=486,speed=0.55),dict(picture='ground',y=830,speed=1),dict(picture='front',y=1390,speed=1.2,front=True)]))+'\n')

# ---------- spirit realm
r=random.Random(3)
stars=''.join(f'<circle cx="{f(r.uniform(0,1080))}" cy="{f(r.uniform(0,640))}" r="{r.uniform(1.2,3.6):.1f}" fill="#DDE6FF" fill-opacity="{r.uniform(0.35,0.9):.2f}"/>\n' for i in range(70))
svg('spirit_realm/sky.svg',1080,960,[lin('sky',[(0,'#232A55',1),(0.45,'#3C4A80',1),(0.8,'#6C7FAE',1),(1,'#93A6C4',1)]),rad('halo',[(0,'#DFF6F0',0.9),(0.45,'#BFEDE6',0.55),(0.5,'#9FDCDC',0.3),(1,'#7FC6D8',0)])],
 '<rect x="0" y="0" width="1080" height="960" fill="url(#sky)"/>\n'+stars+'''<circle cx="330" cy="360" r="330" fill="url(#halo)"/>
<circle cx="330" cy="360" r="150" fill="#EAF8F0"/>
<path d="M330,210 C420,212 480,280 480,360 C480,446 412,510 330,510 C392,480 426,424 424,360 C422,296 390,240 330,210 Z" fill="#C3E2E2"/>
<path d="M238,330 C250,312 284,312 292,330 C284,348 250,348 238,330 Z M300,420 C308,408 334,408 342,420 C334,434 308,434 300,420 Z M268,266 C274,258 292,258 298,266 C292,276 274,276 268,266 Z" fill="#CFE8E4"/>
'''+cloud(760,250,1.6,'#7A8CC0',0.5)+cloud(180,600,1.4,'#A7B6DA',0.45)+cloud(820,560,1.3,'#A7B6DA',0.4))
# floating islands
def island(x,y,s):
    return f'''<g transform="translate({f(x)} {f(y)}) scale({s:.2f})">
  <path d="M-130,0 C-120,34 -84,40 -70,78 C-56,100 -44,92 -34,128 C-22,170 -8,176 4,206 C14,166 28,160 38,124 C50,90 66,98 80,64 C96,40 122,30 132,0 Z" fill="url(#rock)"/>
  <path d="M20,4 C24,50 6,90 14,120 C18,150 4,170 4,206 C14,166 28,160 38,124 C50,90 66,98 80,64 C96,40 122,30 132,0 Z" fill="#4A4B82"/>
  <path d="M-136,2 C-130,-16 -80,-22 -30,-20 C40,-26 120,-18 137,2 C110,16 70,8 40,16 C10,8 -20,18 -50,12 C-80,18 -116,14 -136,2 Z" fill="#6FA7A4"/>
  <path d="M-136,2 C-90,6 -40,2 10,6 C60,0 110,6 137,2 C110,16 70,8 40,16 C10,8 -20,18 -50,12 C-80,18 -116,14 -136,2 Z" fill="#4F8189"/>
  <path d="M-100,-13 C-70,-18 -40,-18 -14,-17" fill="none" stroke="#B8EBDD" stroke-width="4" stroke-linecap="round"/>
</g>
'''
W=1620; b=''
b+=wrapped(W,210,190,lambda q:island(q,150,1.0))+wrapped(W,760,140,lambda q:island(q,70,0.62))+wrapped(W,1240,240,lambda q:island(q,190,1.25))+wrapped(W,1530,90,lambda q:island(q,60,0.45))
def gate(x,y,s,a,bb,c):
    return f'''<g transform="translate({f(x)} {f(y)}) scale({s:.2f})">
  <path d="M-96,0 L-92,-170 L-72,-170 L-72,0 Z M72,0 L72,-170 L92,-170 L96,0 Z" fill="{a}"/>
  <path d="M-80,0 L-78,-170 L-72,-170 L-72,0 Z M84,0 L84,-170 L92,-170 L96,0 Z" fill="{bb}"/>
  <path d="M-106,0 L-62,0 L-66,-16 L-102,-16 Z M62,0 L106,0 L102,-16 L66,-16 Z" fill="#8C9BBC"/>
  <path d="M-84,-128 L84,-128 L84,-116 L-84,-116 Z M-100,-176 L100,-176 L100,-150 L-100,-150 Z" fill="{a}"/>
  <path d="M-100,-160 L100,-160 L100,-150 L-100,-150 Z" fill="{bb}"/>
  <path d="M-26,-154 L26,-154 L26,-112 L-26,-112 Z" fill="{c}"/><circle cx="0" cy="-133" r="12" fill="none" stroke="{bb}" stroke-width="4"/><circle cx="0" cy="-133" r="4" fill="{bb}"/>
  <path d="M-150,-178 C-110,-184 -84,-200 -70,-222 L70,-222 C84,-200 110,-184 150,-178 C110,-168 -110,-168 -150,-178 Z" fill="#55648F"/>
  <path d="M10,-222 L70,-222 C84,-200 110,-184 150,-178 C120,-170 70,-170 30,-171 C36,-190 28,-208 10,-222 Z" fill="#3E4A76"/>
  <path d="M-82,-230 C-40,-222 40,-222 82,-230 L78,-216 C40,-212 -40,-212 -78,-216 Z" fill="#7A8AB4"/>
  <path d="M-120,-181 C-98,-188 -82,-200 -72,-212 M-60,-176 C-50,-190 -46,-202 -44,-214 M-10,-175 L-10,-214" stroke="#8FA0C8" stroke-width="3.500" fill="none" stroke-linecap="round"/>
</g>
'''
b+=gate(1240,172,0.6,'#B2566A','#7C3A5C','#F0B8B0')+pine(160,136,0.42,'#5F9C9C','#467A88','#A8E2D6','#4B4574')+pine(1110,172,0.4,'#5F9C9C','#467A88','#A8E2D6','#4B4574',-1)
svg('spirit_realm/islands.svg',W,470,[lin('rock',[(0,'#7577B0',1),(1,'#54568E',1)])],b)
W=2160; b=''
for i,(x,w,h) in enumerate([(150,420,250),(470,300,170),(830,460,300),(1230,360,200),(1580,440,270),(1930,340,190)]):
    b+=wrapped(W,x,w/2,lambda q:peak(q,w,h,380,'url(#hill)','url(#hill_shade)',40+i))
b+=f'<rect x="0" y="170" width="{W}" height="210" fill="url(#mist)"/>\n'
svg('spirit_realm/hills.svg',W,380,[lin('hill',[(0,'#5F72A6',1),(1,'#93A9C6',1)]),lin('hill_shade',[(0,'#4F5F94',1),(1,'#8CA2C2',1)]),lin('mist',[(0,'#A9BDD2',0),(0.8,'#A9BDD2',0.9),(1,'#A9BDD2',1)])],b)
# gates, lanterns and pale trees behind the field
b=''
p=[(x,326+12*math.sin(2*math.pi*x/W*3)+8*math.sin(2*math.pi*x/W*6+1)) for x in range(0,W+1,90)]
b+=f'<path d="{smooth(p)} L{W},420 L0,420 Z" fill="#6F86A8"/>\n'
def ghostTree(x,y,s,fl):
    return f'''<g transform="translate({f(x)} {f(y)}) scale({s*fl:.2f} {s:.2f})">
  <path d="M-14,4 C-6,-40 -20,-90 -4,-140 C-20,-160 -50,-170 -74,-196 C-46,-186 -20,-178 0,-166 C2,-200 -6,-226 4,-262 C12,-230 12,-200 14,-172 C32,-184 52,-206 62,-230 C62,-200 40,-168 18,-150 C8,-100 18,-40 20,4 Z" fill="#E3EAF2"/>
  <path d="M4,4 C6,-40 0,-90 8,-140 C20,-160 40,-180 62,-226 C62,-200 40,-168 18,-150 C8,-100 18,-40 20,4 Z" fill="#A9B7D2"/>
  <path d="M-110,-196 C-112,-220 -78,-232 -62,-216 C-44,-230 -22,-212 -32,-196 C-50,-184 -96,-182 -110,-196 Z M-34,-268 C-36,-296 0,-304 14,-290 C36,-298 52,-276 38,-262 C18,-250 -22,-252 -34,-268 Z M34,-232 C34,-256 66,-262 78,-246 C98,-246 104,-226 88,-218 C70,-210 42,-216 34,-232 Z" fill="#E79AB0"/>
  <path d="M-110,-196 C-90,-196 -56,-200 -30,-202 C-34,-190 -50,-186 -70,-185 C-90,-185 -104,-188 -110,-196 Z M-34,-268 C-10,-266 20,-270 42,-272 C42,-262 20,-252 0,-253 C-18,-254 -30,-260 -34,-268 Z M34,-232 C56,-228 80,-232 98,-232 C92,-218 70,-212 54,-216 C42,-220 36,-224 34,-232 Z" fill="#B96A92"/>
</g>
'''
b+=gate(520,346,1.25,'#A84E64','#70365A','#F3B9B4')+gate(1640,346,1.0,'#A84E64','#70365A','#F3B9B4')
for x,s,fl in [(160,1.0,1),(900,0.85,-1),(1230,1.1,1),(1960,0.9,-1)]: b+=wrapped(W,x,120*s,lambda q:ghostTree(q,350,s,fl))
def lamp(x,y,s):
    return f'''<g transform="translate({f(x)} {f(y)}) scale({s:.2f})">
  <circle cx="0" cy="-82" r="84" fill="url(#lamp)"/>
  <path d="M-34,0 L34,0 L28,-16 L-28,-16 Z M-11,-16 L11,-16 L9,-62 L-9,-62 Z" fill="#8C9BBC"/><path d="M2,0 L34,0 L28,-16 L11,-16 L9,-62 L2,-62 Z" fill="#66759C"/>
  <path d="M-25,-62 L25,-62 L22,-98 L-22,-98 Z" fill="#8C9BBC"/><path d="M-14,-68 L14,-68 L13,-92 L-13,-92 Z" fill="#CFFFF0"/>
  <path d="M-44,-94 C-26,-100 -12,-112 -5,-126 L5,-126 C12,-112 26,-100 44,-94 C28,-90 -28,-90 -44,-94 Z" fill="#5E6E98"/>
</g>
'''
b+=lamp(340,356,1.0)+lamp(1060,356,1.0)+lamp(1420,356,0.9)+lamp(1800,356,1.0)
svg('spirit_realm/gates.svg',W,420,[rad('lamp',[(0,'#BFFFEA',0.75),(1,'#7FE8D0',0)])],b)
# ground: pale stone slabs, lit from within
b=f'<rect x="0" y="0" width="{W}" height="1120" fill="url(#ground)"/>\n'
def flag(x,y,w,h,c,edge,q):
    k=lambda v: v*(1+q.uniform(-0.12,0.12))
    p=[(x-w/2,y),(x-k(w*0.36),y-k(h*0.42)),(x-k(w*0.05),y-h/2),(x+k(w*0.34),y-k(h*0.42)),(x+w/2,y),(x+k(w*0.33),y+k(h*0.42)),(x,y+h/2),(x-k(w*0.36),y+k(h*0.4)),(x-w/2,y)]
    d=smooth(p)+' Z'
    return f'<path transform="translate(0 {f(h*0.10)})" d="{d}" fill="{edge}"/>\n<path d="{d}" fill="{c}"/>\n'
b+=f'<path d="{smooth([(x,52+6*math.sin(2*math.pi*x/W*4)) for x in range(0,W+1,90)])} L{W},700 L0,700 Z" fill="url(#floor)"/>\n'
for i in range(24):
    y=r.uniform(90,610); w=r.uniform(120,300)*(0.6+y/700); x=r.uniform(180,W-180)
    b+=f'<path d="M{f(x-w)},{f(y)} C{f(x-w/2)},{f(y-w*0.06)} {f(x+w/2)},{f(y-w*0.05)} {f(x+w)},{f(y+2)} C{f(x+w/2)},{f(y+w*0.05)} {f(x-w/2)},{f(y+w*0.06)} {f(x-w)},{f(y)} Z" fill="{r.choice(["#A9BAD2","#8698B8"])}" fill-opacity="0.4"/>\n'
for k in range(7):
    y=92+k*30+k*k*10; n=9-k//2; step=W/n; off=r.uniform(0,step)
    for i in range(n):
        if r.random()<0.25: continue
        x=(off+i*step+r.uniform(-30,30))%W; w=step*r.uniform(0.5,0.72); h=20+k*7; q=r.randint(0,999); c=r.choice(['#A7B8D0','#A0B2CC','#AEBED4'])
        b+=wrapped(W,x,w/2+4,lambda v:flag(v,y,w,h,c,'#7385AB',random.Random(q)))
for i in range(60):
    x=r.uniform(20,W-20); y=r.uniform(70,630); s=0.6+y/600
    b+=f'<path transform="translate({f(x)} {f(y)}) rotate({f(r.uniform(-40,40))}) scale({s:.2f})" d="M-7,0 C-4,-5 4,-5 8,0 C4,3 -4,3 -7,0 Z" fill="#F0A8C0" fill-opacity="0.85"/>\n'
b+=f'<path d="'+smooth([(x,644+8*math.sin(2*math.pi*x/W*4)) for x in range(0,W+1,120)])+f' L{W},1120 L0,1120 Z" fill="url(#water)"/>\n'
for i in range(26):
    y=r.uniform(690,1090); x=r.uniform(100,W-100); w=r.uniform(50,130)
    b+=f'<path d="M{f(x-w)},{f(y)} C{f(x-w/3)},{f(y-5)} {f(x+w/3)},{f(y-5)} {f(x+w)},{f(y)} C{f(x+w/3)},{f(y+4)} {f(x-w/3)},{f(y+4)} {f(x-w)},{f(y)} Z" fill="#9FC7DC" fill-opacity="0.4"/>\n'
def lotus(x,y,s):
    return f'''<g transform="translate({f(x)} {f(y)}) scale({s:.2f})">
  <circle cx="0" cy="-14" r="76" fill="url(#lamp)"/>
  <path d="M-66,8 C-40,-4 40,-4 66,8 C40,22 -40,22 -66,8 Z" fill="#3F7C86"/>
  <path d="M0,8 C-30,10 -50,-4 -54,-20 C-36,-20 -24,-14 -16,-6 C-24,-22 -22,-38 -14,-48 C-8,-42 -4,-36 0,-28 C4,-36 8,-42 14,-48 C22,-38 24,-22 16,-6 C24,-14 36,-20 54,-20 C50,-4 30,10 0,8 Z" fill="#F3B3C4"/>
  <path d="M0,8 C-14,0 -16,-18 0,-34 C16,-18 14,0 0,8 Z" fill="#FFE9EC"/>
</g>
'''
for x,y,s in [(220,760,1.1),(760,840,1.3),(1300,750,1.0),(1720,880,1.4),(480,960,1.5),(1080,1010,1.6),(2000,760,1.0)]: b+=lotus(x,y,s)
svg('spirit_realm/ground.svg',W,1120,[lin('floor',[(0,'#8A9CBD',1),(1,'#94A6C4',1)]),lin('ground',[(0,'#7389AC',1),(1,'#5D7098',1)]),lin('water',[(0,'#4C6696',1),(0.4,'#38507F',1),(1,'#2A3A68',1)]),rad('lamp',[(0,'#FFD9E6',0.55),(1,'#F3A0C0',0)])],b)
b=''
for i in range(7):
    x=160+i*305+r.uniform(-50,50); s=r.uniform(1.0,1.5); m=r.choice([1,-1])
    b+=f'''<g transform="translate({f(x)} 226) scale({s*m:.2f} {s:.2f})">
  <path d="M10,0 C6,-40 22,-70 34,-92 L38,-90 C28,-68 16,-40 18,0 Z" fill="#2C5F74"/>
  <path d="M36,-88 C18,-92 18,-112 36,-128 C54,-112 54,-92 36,-88 Z" fill="#E58CAA"/><path d="M36,-88 C30,-98 30,-114 36,-128 C54,-112 54,-92 36,-88 Z" fill="#F8C4D2"/>
  <path d="M-96,0 C-70,-22 54,-22 84,-2 C60,18 -64,20 -96,0 Z" fill="#2F6A78"/>
  <path d="M-88,-4 C-60,-18 50,-18 76,-4 C50,6 -56,6 -88,-4 Z" fill="#4C929A"/>
  <path d="M-6,-4 L-60,-9 M-6,-4 L44,-10 M-6,-4 L20,3 M-6,-4 L-40,3" stroke="#86C9C4" stroke-width="2.500" stroke-linecap="round"/>
</g>
'''
svg('spirit_realm/front.svg',W,240,[],b)
open(B+'spirit_realm/map.json','w').write(text(dict(field=field,light='#E6E9FF',shadow='#1E2450',layers=[
 dict(picture='sky',y=0,speed=0),dict(picture='islands',y=330,speed=0.06,sway=8),dict(picture='hills',y=500,speed=0.2),dict(picture='gates',y=486,speed=0.55),dict(picture='ground',y=830,speed=1),dict(picture='front',y=1400,speed=1.2,front=True)]))+'\n')
