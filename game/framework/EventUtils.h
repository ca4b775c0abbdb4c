#pragma once
#include "engine/Geometry.h"
#include "engine/Handler.h"
#include "engine/Name.h"
#include "framework/EventName.h"

class CommonPopup;
class Scope;
class EnemyControllerBase;
struct ServerArtifactInfo;

// The game's event bus: a rule says what has changed, and whoever shows it has registered a handler.
//
//     void OnEnabled() override { EventUtils::Listen(Shown(), EventName::RefreshStat, { this, &HudPanel::Refresh }); }
//
// The kinds of arguments are apart: a trigger reaches only handlers that take the same. Handlers run in order of adding,
// inside the call. At the end of the frame equal events run once.
namespace EventUtils {
#define EVENT_KIND(...)                                                        \
    void Listen(Scope& scope, EventName name, Handler<__VA_ARGS__> handler);   \
    void AddEventListener(EventName name, Handler<__VA_ARGS__> handler);       \
    void RemoveEventListener(EventName name, const Handler<__VA_ARGS__>& handler);
EVENT_KIND()
EVENT_KIND(Name)         // a text, most often an item id
EVENT_KIND(Name, double) // item id and amount
EVENT_KIND(int)
EVENT_KIND(Vec3)
EVENT_KIND(EnemyControllerBase&)
EVENT_KIND(EnemyControllerBase&, double, double) // its life now and before
EVENT_KIND(ServerArtifactInfo&)
EVENT_KIND(CommonPopup&)
#undef EVENT_KIND
void AddEventListenerWithDouble(EventName name, Handler<double> handler);
void RemoveEventListenerWithDouble(EventName name, const Handler<double>& handler);

void TriggerEventListener(EventName name);
void TriggerEventListener(EventName name, Name text);
void TriggerEventListener(EventName name, Name text, double amount);
void TriggerEventListener(EventName name, double amount);
void TriggerEventListener(EventName name, int number);
void TriggerEventListener(EventName name, Vec3 place);
void TriggerEventListener(EventName name, EnemyControllerBase& enemy);
void TriggerEventListener(EventName name, EnemyControllerBase& enemy, double life, double lifeBefore);
void TriggerEventListener(EventName name, ServerArtifactInfo& artifact);
void TriggerEventListener(EventName name, CommonPopup& popup);

void TriggerEventListenerEndOfFrame(EventName name);
void TriggerEventListenerEndOfFrame(EventName name, Name text);
void TriggerEventListenerEndOfFrame(EventName name, int number);
}
