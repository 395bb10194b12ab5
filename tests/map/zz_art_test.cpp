/*
 * Draws the sprites named in the ART environment variable, separated by spaces, in rows on one
 * offscreen sheet and saves it as a PNG; without the variable it returns at once and passes.
 */
#include "engine/core/engine_test.h"
#include "engine/draw/painter.h"
namespace game { namespace {
using engine::Sprite;
class Art : public EngineTest {};
TEST_F(Art, Sheet) {
    const char* list = std::getenv("ART");
    if (!list) return;
    const auto painter = engine::Painter::Offscreen(1600, 1000);
    painter->Begin(engine::Color(0.35f,0.4f,0.5f));
    float x=10,y=10,row=0;
    std::string_view s=list;
    while(!s.empty()){ auto e=s.find(' '); auto one=s.substr(0,e); s = e==s.npos? "" : s.substr(e+1);
        const Sprite p=Sprite::Parse(one); engine::Vec2 z=p.Size();
        // A sprite that would reach past x = 1590 starts a new row, 10 below the tallest sprite of
        // the row before.
        if(x+z.x>1590){x=10;y+=row+10;row=0;}
        painter->Draw(p, engine::Rect{x,y,z.x,z.y}); x+=z.x+10; row=std::max(row,z.y);}
    painter->End();
    painter->SavePng("/tmp/map/art.png");
}
}}
