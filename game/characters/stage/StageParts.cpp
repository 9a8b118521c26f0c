/*
 * Holds what the stages have in common: hit tests and pivots for controllers, a bounded list of
 * loaded addresses, and filtered touches. A stage asks IsNew before it loads and hands a new
 * address to Add, which first lets the oldest go when the list is too long. Touches are read
 * afresh on each call.
 */
#include "game/characters/stage/StageParts.h"

#include "engine/widget/UIEvents.h"
#include "engine/widget/Widget.h"
#include "game/base/Utility.h"
#include "game/services/AddressableMgr.h"

static constexpr std::size_t kMaxResourceCount = 20;
static constexpr std::size_t kReleaseResourceCount = 5;

void StageController::SetColliderEnable(bool enable) const
{
	if (Widget* area = Owner().Find<Widget>())
		area->SetTouchable(enable);
}

bool StageController::IsHit(const Vec2& pixel) const
{
	const UIEvents& events = GetWorld().Get<UIEvents>();
	return !events.IsBlocked() && events.ObjectAt(pixel) == &Owner();
}

Object& StageController::PivotOr(Ref<Object>& pivot, const char* name) const
{
	// A pivot made here is stored in the caller's reference, so later calls return the same one.
	if (!pivot)
		pivot = Owner().AddChild(name);
	return *pivot;
}

void LoadedPaths::Forget() { _addresses.clear(); }

bool LoadedPaths::IsNew(const std::string& path)
{
	const AddressableMgr& assets = AddressableMgr::Instance();
	return !assets.IsLoadedAsset({ path + ".prefab" }) && !assets.IsLoadedAsset({ path + "_LOD1.prefab" });
}

void LoadedPaths::Add(const std::string& address)
{
	// The check comes before the append, so the list can reach 21. The next call then drops 5 and
	// ends with at most 17.
	if (_addresses.size() > kMaxResourceCount)
		Release(kReleaseResourceCount);
	AddUnique(_addresses, address);
}

void LoadedPaths::Release(std::size_t count)
{
	for (std::size_t i = 0; i < count; ++i)
		AddressableMgr::Instance().ReleaseAssetByPath(_addresses[i]);
	_addresses.erase(_addresses.begin(), _addresses.begin() + static_cast<std::ptrdiff_t>(count));
}

std::vector<Touch> StageTouches(World& world)
{
	const Input& input = world.Get<Input>();
	std::vector<Touch> touches;
	if (input.HasFocus())
		std::ranges::copy_if(input.Touches(), std::back_inserter(touches), [](const Touch& touch) { return touch.id >= 0; });
	return touches;
}
