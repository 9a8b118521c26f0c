/*
 * Keeps one entry per controller, one of them current, and shows each entry's model under its
 * controller's pivot. A request looks up placement and light, then either re-dresses the model
 * already shown or loads another; both paths lead to RefreshUnit, which sets the pose and lets
 * Frame fit the height to the zoom. Each frame drops the entries of destroyed controllers, then
 * turns touches into rotation, offset and zoom on the current one. Init must come first, since the
 * calls that show a model do not add entries. The entries share a single light, so showing or
 * re-enabling a model turns it again.
 */
#include "game/characters/stage/LobbyUnitManager.h"

#include "engine/render/Camera.h"
#include "game/characters/model/FaceController.h"
#include "game/characters/rendering/FaceShading.h"
#include "game/characters/stage/DragScale.h"
#include "game/state/GameInfo.h"

static constexpr float kMinZoom = 1;
static constexpr float kLobbyZoomSpeed = 10;    // zoom values a second
static constexpr float kZoomPerPixel = 0.002f;  // of a pinch
static constexpr float kDegreesPerPixel = 0.2f; // of a drag
static constexpr float kHeadShare = 0.85f;      // of the height, for models without a head bone

static float StageScale() { return GameInfo::Instance().GameConfig.LobbyUnitScale; }

static const LobbyUnitInfo& SettingsOf(LightStatus light)
{
	const GameInfo& info = GameInfo::Instance();
	// The value of LightStatus is the index, so the order here must follow the enumerators.
	const LobbyUnitInfo* const settings[] = { &info.BookUnitInfo, &info.BookDetailUnitInfo, &info.WeaponUnitInfo,
		&info.LobbyUnitInfo, &info.EquipmentUnitInfo, &info.TacticsAnalysisUnitInfo, &info.TowerUnitInfo };
	return *settings[static_cast<int>(light)];
}

static void Cut(const LobbyUnit& unit, eAnimation type)
{
	if (AniEvent* model = unit.GetAniEvent())
		model->PlayAni(model->HasAni(type) ? type : eAnimation::Idle01, { .crossFade = false });
}

static void Tell(std::function<void()> callback) // a copy: the callback may remove its entry
{
	if (callback)
		callback();
}

LobbyUnitManager::LobbyUnitManager() = default;

LobbyUnitManager::~LobbyUnitManager() = default;

void LobbyUnitManager::OnCreated()
{
	MonoSingleton::OnCreated();
	if (!IsDuplicate())
		KeepAcrossScenes();
}

// Stops loads and running sequences, but keeps the entries and the models they already show.
void LobbyUnitManager::OnDeactivated()
{
	for (Entry& entry : _entries)
		entry.load.Cancel();
	_animation.Cancel();
	_zoom.Cancel();
}

void LobbyUnitManager::OnLeaveScene(eSceneType)
{
	OnDeactivated();
	ClearLoadPathList();
}

Light& LobbyUnitManager::StageLight()
{
	if (!_light)
	{
		_light = Owner().AddChild("LobbyUnitLight").Add<Light>();
		_light->lightLayers = 1u << kStageLightLayer;
		_light->cullingMask = MaskOf(eLayer::UI, eLayer::Overlay);
	}
	return *_light;
}

// Entries ---------------------------------------------------------------------------------------------------------------

LobbyUnitManager::Entry* LobbyUnitManager::Find(const LobbyUnitController& controller)
{
	const auto found = std::ranges::find_if(_entries, [&](const Entry& entry) { return entry.controller == &controller; });
	return found != _entries.end() ? &*found : nullptr;
}

LobbyUnitManager::Entry* LobbyUnitManager::Resolve(const LobbyUnitController& controller)
{
	// Only a missing current entry, or one whose controller is gone, is replaced by the caller's.
	// While another live controller is current the result is null, and the caller's request is
	// dropped.
	if (_current == nullptr || !_current->controller)
		_current = Find(controller);
	return _current != nullptr && _current->controller == &controller ? _current : nullptr;
}

void LobbyUnitManager::Init(LobbyUnitController& controller)
{
	_current = Find(controller);
	if (_current == nullptr)
	{
		// Running loads and _current hold on to the entry's address. A list keeps it valid when
		// other entries are added or removed.
		_current = &_entries.emplace_back();
		_current->controller = controller;
	}
	_current->onTouch = _current->onZoom = nullptr;
	controller.Root().SetLocalScale(Vec3(StageScale()));
	controller.SetColliderEnable(controller.Rotate || controller.YMove || controller.Touch);
}

void LobbyUnitManager::Remove(Entry& entry)
{
	if (entry.unit)
		entry.unit->Owner().DestroyNow();
	// Cleared before the entry is erased, or _current would dangle. The animation and zoom
	// sequences work on the current entry, so they end with it.
	if (_current == &entry)
	{
		_current = nullptr;
		_animation.Cancel();
		_zoom.Cancel();
	}
	// Compared by address, because several entries may have lost their controllers at once and
	// would look alike by that field.
	_entries.remove_if([&](const Entry& other) { return &other == &entry; });
}

void LobbyUnitManager::DestroyUnit(LobbyUnitController& controller)
{
	if (Entry* entry = Find(controller))
		Remove(*entry);
}

void LobbyUnitManager::ReEnableUnit(LobbyUnitController& controller)
{
	_current = Find(controller);
	if (_current == nullptr)
		return;
	SetLobbyUnitLightRot(_current->info.LightRot);
	RefreshUnit(*_current);
}

void LobbyUnitManager::RefreshController()
{
	if (_current == nullptr || !_current->controller)
		return;
	SetLobbyUnitLightRot(_current->info.LightRot);
	_current->controller->SetActive(true);
}

void LobbyUnitManager::SetTouchCallback(std::function<void()> callback)
{
	if (_current != nullptr)
		_current->onTouch = std::move(callback);
}

void LobbyUnitManager::SetZoomCallback(std::function<void()> callback)
{
	if (_current != nullptr)
		_current->onZoom = std::move(callback);
}

// Showing ---------------------------------------------------------------------------------------------------------------

bool LobbyUnitManager::Reuse(Entry& entry, std::string key)
{
	// The key alone is not enough: it is stored when a load starts, while the unit is set only
	// when it ends. The same request during a load therefore starts the load afresh.
	if (entry.unit && entry.shown == key)
		return true;
	if (entry.unit)
		entry.unit->Owner().DestroyNow();
	entry.shown = std::move(key);
	return false;
}

void LobbyUnitManager::LookUpInfo(Entry& entry, LightStatus light, std::string_view aniEvent, bool isBoss)
{
	const auto in = [&](const LobbyUnitInfo& list) { return isBoss ? list.FindBoss(aniEvent) : list.FindUnit(aniEvent); };
	const cLobbyUnitInfo* info = in(SettingsOf(light));
	// A screen's own list comes first, then the lobby's, then the fixed placement below.
	if (info == nullptr)
		info = in(SettingsOf(LightStatus::Lobby));
	// A model that no list knows stands in the middle and faces the player.
	entry.info =
		info != nullptr ? *info : cLobbyUnitInfo{ .Scale = 0.75f, .Height = -0.66f, .YAxis = 180, .LightRot = { 35, 25, 0 } };
	SetLobbyUnitLightRot(entry.info.LightRot);
}

TaskHandle LobbyUnitManager::InitLobbyUnit(LobbyUnitController& controller, const UnitRow& row, const ShownUnit& how)
{
	Entry* entry = Resolve(controller);
	if (entry == nullptr)
		return {};
	_animation.Cancel();
	// With a maximum of 1.8, a ratio of 0.5 gives a zoom of 1.4.
	entry->zoom = Blend(kMinZoom, controller.MaxZoomValue, how.zoomRatio);
	// Looked up before the check for re-use, because the same model can have another placement and
	// light on another screen.
	LookUpInfo(*entry, how.light, row.AniEvent, false);
	if (!Reuse(*entry, "unit " + row.Model.Str() + " " + row.AniEvent.Str()))
		return entry->load.Start(Load(*entry, row.Model.Str(), CreateLobbyUnitAsync(row, controller.Depth, how.weaponTID, false),
			how.awakeAnim, how.colorRatio));
	LobbyUnit& unit = *entry->unit;
	unit.ChangeWeapon(row, how.weaponTID);
	unit.SetBaseColorRatio(how.colorRatio);
	RefreshUnit(*entry);
	Cut(unit, how.awakeAnim);
	return {};
}

TaskHandle LobbyUnitManager::InitBossUnit(LobbyUnitController& controller, const BossRow& row, const ShownBoss& how)
{
	Entry* entry = Resolve(controller);
	if (entry == nullptr)
		return {};
	// Bosses bring the zoom value itself, not a ratio.
	entry->zoom = how.zoomScale;
	LookUpInfo(*entry, how.light, row.AniEvent, true);
	if (!Reuse(*entry, "boss " + row.Model.Str() + " " + row.AniEvent.Str()))
		return entry->load.Start(Load(*entry, row.Model.Str(), CreateLobbyUnitAsync(row, controller.Depth), how.awakeAnim, 1));
	RefreshUnit(*entry);
	if (how.forceRefresh)
		Cut(*entry->unit, how.awakeAnim);
	return {};
}

/// The entry owns this task, so it outlives every wait.
Task LobbyUnitManager::Load(Entry& entry, std::string model, TaskOf<LobbyUnit*> spawn, eAnimation awakeAnim, float colorRatio)
{
	const bool isNew = LoadedPaths::IsNew(model);
	LobbyUnit* unit = co_await std::move(spawn);
	if (unit == nullptr)
		co_return;
	if (isNew)
		_loadedPaths.Add(unit->AssetPath);
	// The wait above may span many frames, so the controller has to be checked again before its
	// pivot is used.
	if (!entry.controller) // its screen was destroyed in this frame
	{
		unit->Owner().DestroyNow();
		co_return;
	}
	entry.unit = unit;
	unit->SetSDFLight(&StageLight());
	if (!unit->IsBoss)
		unit->Owner().GetOrAdd<RenderFrontHairShadowMaskFeature>();
	unit->SetBaseColorRatio(colorRatio);
	RefreshUnit(entry);
	Cut(*unit, awakeAnim);
	// Comes last because the callback may remove the entry; nothing here may touch it afterwards.
	if (!unit->IsBoss)
		Tell(entry.onZoom);
}

// Puts pivot and model back to their looked-up pose, discarding the player's turn and vertical
// drag but keeping the zoom. Without a model only the pivot is prepared. The controller must be
// alive.
void LobbyUnitManager::RefreshUnit(Entry& entry)
{
	Object& pivot = entry.controller->Root();
	entry.manualOffset = 0;
	pivot.SetLocalPose(Vec3(0), AxisAngle(kUp, entry.info.YAxis), Vec3(StageScale() * entry.zoom));
	if (!entry.unit)
		return;
	Object& object = entry.unit->Owner();
	object.SetActive(true);
	object.SetParentLocally(&pivot);
	object.SetLocalPose({ entry.info.PosX, entry.info.Height, 0 }, Quat(), Vec3(entry.info.Scale));
	entry.unit->SetUIKitRenderer();
	entry.unit->SetRenderingLight(kStageLightLayer);
	// Needs the new parent, pose and scale, since it measures the bones from them.
	Frame(entry);
}

void LobbyUnitManager::UpdateUnitPosition()
{
	if (Unit() != nullptr)
		Frame(*_current);
}

static float RatioOf(float zoom, float maxZoom)
{
	// The inverse of the blend in ApplyZoom's callers: 1.4 of at most 1.8 gives 0.5. A maximum of
	// 1 or less gives 0 and avoids dividing by zero.
	return maxZoom > kMinZoom ? Clamp01((zoom - kMinZoom) / (maxZoom - kMinZoom)) : 0;
}

// Places the pivot vertically so that a zoomed figure stays between two limits: its head at the
// middle of the screen, and its bottom there. The zoom sets an automatic height, and the player's
// drag is added to it. Unzoomed, the pivot returns to its origin. The entry must have a model.
void LobbyUnitManager::Frame(Entry& entry) const
{
	Object& pivot = entry.controller->Root();
	const Camera* camera = Camera::FindForLayer(GetWorld(), static_cast<int>(eLayer::UI));
	if (camera == nullptr || Approximately(entry.zoom, kMinZoom))
	{
		entry.manualOffset = 0;
		pivot.SetLocalPosition(Vec3(0));
		return;
	}
	const Vec3 middle = camera->ViewportToWorld({ 0.5f, 0.5f, pivot.Position().z - camera->Owner().Position().z });
	// In the space of the pivot's parent, the same one that the pivot's local position uses.
	const float center = pivot.Parent()->ToLocal(middle).y;
	const LobbyUnit& unit = *entry.unit;
	const auto heightOf = [&](const char* name, float otherwise) {
		const Object* bone = unit.GetBoneByName(name);
		// Measured from the pivot and multiplied by its scale, so the height is in the parent's
		// units and does not depend on where the pivot stands now.
		return pivot.LocalScale().y * (bone != nullptr ? pivot.ToLocal(bone->Position()).y : otherwise);
	};
	const float tall = unit.UnitInfo() != nullptr ? unit.UnitInfo()->Height * entry.info.Scale : 0;
	const float head = heightOf("Bip001 Head", entry.info.Height + kHeadShare * tall);
	const float bottom = heightOf("Bone_BottomRoot", entry.info.Height);
	// With the middle at 0, a head at 1.2 and a bottom at -0.9, the pivot may go from -1.2 to 0.9.
	// Taking the larger and smaller height keeps the limits in order for std::clamp.
	const float lower = center - std::max(head, bottom);
	const float upper = center - std::min(head, bottom);
	// At half the zoom the easing gives 0.875, so a lower limit of -1.2 yields -1.05; at full zoom
	// the head reaches the middle.
	const float automatic = lower * Ease(eEasing::EaseOutCubic, RatioOf(entry.zoom, entry.controller->MaxZoomValue));
	const float y = std::clamp(entry.manualOffset + automatic, lower, upper);
	pivot.SetLocalPosition({ pivot.LocalPosition().x, y, pivot.LocalPosition().z });
	// Keeps only the part of the drag that had an effect. From -1.05, an offset of -0.3 stops at
	// -1.2 and becomes -0.15, so dragging back responds at once.
	entry.manualOffset = y - automatic;
}

// Animation -------------------------------------------------------------------------------------------------------------

void LobbyUnitManager::PlayAnimation(eAnimation type, const PlayOptions& options)
{
	// Otherwise a pair started by ChangeUnitAnimation would later replace this animation with its
	// second one.
	_animation.Cancel();
	if (Unit() != nullptr && Unit()->GetAniEvent() != nullptr)
		Unit()->GetAniEvent()->PlayAni(type, options);
}

Task LobbyUnitManager::PlayInTurn(eAnimation start, eAnimation end)
{
	co_await Until([this] { return Unit() != nullptr; });
	// A Ref, because the model may be destroyed while the first animation runs.
	const Ref<AniEvent> model = Unit()->GetAniEvent();
	if (!model)
		co_return;
	model->PlayAni(start, { .crossFade = false });
	co_await Seconds(model->GetAniLength(start));
	if (model)
		model->PlayAni(model->HasAni(end) ? end : eAnimation::Idle01);
}

// Zoom and touch --------------------------------------------------------------------------------------------------------

float LobbyUnitManager::ZoomMaxRatio() const
{
	// Never below 1, which keeps the bounds valid for the clamps that use it.
	return _current != nullptr && _current->controller ? std::max(_current->controller->MaxZoomValue, kMinZoom) : kMinZoom;
}

float LobbyUnitManager::ZoomValue() const
{
	return _current != nullptr ? std::clamp(_current->zoom, kMinZoom, ZoomMaxRatio()) : kMinZoom;
}

float LobbyUnitManager::ZoomRatio() const { return RatioOf(ZoomValue(), ZoomMaxRatio()); }

void LobbyUnitManager::ApplyZoom(float value)
{
	const LobbyUnit* unit = Unit();
	if (unit == nullptr)
		return;
	// Cloth stays off while scale and position jump.
	unit->EnableCloth(false);
	_current->zoom = std::clamp(value, kMinZoom, ZoomMaxRatio());
	_current->controller->Root().SetLocalScale(Vec3(StageScale() * _current->zoom));
	// Follows the scaling, because the heights are computed from the pivot's scale.
	Frame(*_current);
	unit->EnableCloth(true);
}

void LobbyUnitManager::ZoomBySpeed(float step)
{
	// A step of 0, or one beyond a limit already reached, does nothing and spares the work in
	// ApplyZoom.
	if (Unit() != nullptr && (step > 0 ? _current->zoom < ZoomMaxRatio() : step < 0 && _current->zoom > kMinZoom))
		ApplyZoom(_current->zoom + step);
}

void LobbyUnitManager::SetZoomValue(float ratio) { ApplyZoom(Blend(kMinZoom, ZoomMaxRatio(), ratio)); }

// At 10 a second, going from 1 to 1.8 takes about 0.08 seconds. While the model is still loading
// the steps have no effect, and the loop goes on waiting.
Task LobbyUnitManager::ZoomToEnd(float direction)
{
	while (direction > 0 ? ZoomValue() < ZoomMaxRatio() : ZoomValue() > kMinZoom)
	{
		ZoomBySpeed(direction * kLobbyZoomSpeed * GetWorld().FrameTime());
		co_await NextFrame();
	}
}

void LobbyUnitManager::OnFrame()
{
	// Screens that went with their scene never said goodbye.
	for (auto entry = _entries.begin(); entry != _entries.end();)
		if (Entry& one = *entry++; !one.controller)
			Remove(one);
	// Past the sweep above, a current entry has a live controller, which ReadDrag relies on.
	if (Unit() == nullptr || !Unit()->IsActive())
		return;
	const std::vector<Touch> touches = StageTouches(GetWorld());
	ReadDrag(touches);
	// Checked again because the touch callback in ReadDrag may have removed the entry.
	if (Unit() != nullptr && _current->controller->Zoom)
		ReadPinch(touches);
}

void LobbyUnitManager::ReadDrag(const std::vector<Touch>& touches)
{
	Entry& entry = *_current;
	LobbyUnitController& controller = *entry.controller;
	// With Zoom on, a second finger ends the drag. It resumes only with a new touch, so the finger
	// left over from a pinch does not turn the figure.
	if (touches.empty() || (controller.Zoom && touches.size() > 1) || !touches[0].IsDown())
	{
		_isDragging = false;
		return;
	}
	const Touch& touch = touches[0];
	// The last position is stored on the first touch too, where the distance itself is not used.
	// In a window 640 wide, 100 pixels count as 200 and turn the figure by 40 degrees.
	const Vec2 moved = (touch.position - std::exchange(_lastTouch, touch.position)) * DragScale(GetWorld());
	if (touch.phase == eTouchPhase::Began)
	{
		_isDragging = controller.IsHit(touch.position);
		if (!_isDragging)
			return;
		if (FaceController* face = entry.unit->Owner().FindInTree<FaceController>())
			face->Smile();
		// The entry may be gone after this call, so nothing may use it below.
		Tell(entry.onTouch);
	}
	else if (_isDragging && controller.Rotate)
	{
		(entry.info.IsRotateCenter ? entry.unit->Owner() : controller.Root()).Turn(kUp, -moved.x * kDegreesPerPixel);
		// Vertical movement is read only with Rotate on as well, and only while zoomed, since
		// Frame resets the offset otherwise.
		if (controller.YMove && moved.y != 0 && entry.zoom > kMinZoom)
		{
			entry.manualOffset += moved.y; // the figure follows the finger
			Frame(entry);
		}
	}
}

void LobbyUnitManager::ReadPinch(const std::vector<Touch>& touches)
{
	if (touches.size() < 2 || !touches[0].IsDown() || !touches[1].IsDown())
	{
		_isPinching = false;
		return;
	}
	const Touch &first = touches[0], &second = touches[1];
	const float distance = glm::distance(first.position, second.position);
	const float before = std::exchange(_lastPinchDistance, distance);
	// A pinch starts when one of the fingers has just touched down and at least one is on the
	// controller. That frame only records the distance; zooming begins with the next.
	if (!_isPinching)
		_isPinching = (first.phase == eTouchPhase::Began || second.phase == eTouchPhase::Began) &&
			(_current->controller->IsHit(first.position) || _current->controller->IsHit(second.position));
	else if (before != 0 && distance != before)
	{
		// Fingers moving 100 scaled pixels apart add 0.2 to the zoom.
		ZoomBySpeed((distance - before) * DragScale(GetWorld()) * kZoomPerPixel);
		Tell(_current->onZoom);
	}
}
