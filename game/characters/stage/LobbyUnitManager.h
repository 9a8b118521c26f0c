/// The character stage: shows one 3D character or boss between the widgets of a screen, where it can be turned and zoomed.
///
///     <touch name="kUnitController" class="LobbyUnitController" pos="-300 0" size="520 720" Depth="10" Rotate="true"/>
///
///     LobbyUnitManager& stage = LobbyUnitManager::Instance();
///     stage.Init(*kUnitController);                                          // on opening
///     stage.InitLobbyUnit(*kUnitController, row, { .weaponTID = weapon });   // whenever the character changes
///     stage.ReEnableUnit(*kUnitController);                                  // on being the top screen again
///     stage.DestroyUnit(*kUnitController);                                   // on closing
///
/// Every controller has an entry with its own model. One entry is current, and calls without a controller act on it.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/characters/model/LobbyUnit.h"
#include "game/characters/stage/StageParts.h"
#include "game/core/SceneParts.h"
#include "game/tables/DisplayInfo.h"

#include <list>

class LobbyUnitController : public StageController
{
public:
	FIELDS(LobbyUnitController, UnitRoot, Rotate, Zoom, YMove, Touch, MaxZoomValue)

	/// The pivot that the stage scales, moves and turns.
	Object& Root() { return PivotOr(UnitRoot, "UnitRoot"); }

	bool Rotate = false; // by a horizontal drag
	bool Zoom = false;   // by a pinch
	bool YMove = false;  // by a vertical drag while zoomed
	bool Touch = false;  // takes touches even without Rotate or YMove
	float MaxZoomValue = 1.8f;

private:
	Ref<Object> UnitRoot;
};

/// Which screens' display settings place and light the model.
enum class LightStatus
{
	Book,
	BookDetail,
	Weapon,
	Lobby,
	Equipment,
	TacticsAnalysis,
	Tower,
};

struct ShownUnit
{
	int weaponTID = 0;
	eAnimation awakeAnim = eAnimation::Idle01;
	float zoomRatio = 0; // 0 to 1
	LightStatus light = LightStatus::Lobby;
	float colorRatio = 1; // below 1 dims it
};

struct ShownBoss
{
	eAnimation awakeAnim = eAnimation::Idle01;
	float zoomScale = 1; // the zoom value itself
	LightStatus light = LightStatus::Lobby;
	bool forceRefresh = true; // replays the animation on a boss that is shown already
};

class LobbyUnitManager : public MonoSingleton<LobbyUnitManager>, public LeavesScene
{
	COMPONENT(LobbyUnitManager)

public:
	LobbyUnitManager();
	~LobbyUnitManager() override;

	/// Makes the controller's entry current, adding one if needed, and clears both callbacks.
	void Init(LobbyUnitController& controller);
	/// Both are ignored while another controller is current. The handle may be awaited or dropped; it also ends when the load
	/// is replaced or its entry removed. The same character again is only re-dressed, within the call.
	TaskHandle InitLobbyUnit(LobbyUnitController& controller, const UnitRow& row, const ShownUnit& how = {});
	TaskHandle InitBossUnit(LobbyUnitController& controller, const BossRow& row, const ShownBoss& how = {});
	/// Makes its entry current again, with its own zoom and light.
	void ReEnableUnit(LobbyUnitController& controller);
	/// Activates the current controller and turns the light for its model.
	void RefreshController();
	/// Removes its entry with the model, and ends its load.
	void DestroyUnit(LobbyUnitController& controller);
	/// Null while nothing is shown or it is still loading.
	LobbyUnit* Unit() const { return _current != nullptr ? _current->unit.Get() : nullptr; }

	// Animation

	void PlayAnimation(eAnimation type, const PlayOptions& options = {});
	/// Waits for the model, plays the first once and then the second.
	void ChangeUnitAnimation(eAnimation start, eAnimation end) { _animation.Start(PlayInTurn(start, end)); }

	// Light, which the weapon stage shares

	void SetLight(bool on) { StageLight().Owner().SetActive(on); }
	void SetLobbyUnitLightRot(const Vec3& euler) { StageLight().Owner().SetLocalEuler(euler); }
	Vec3 GetLobbyUnitLightEulerAngles() { return StageLight().Owner().LocalEuler(); }

	// Zoom: values run from 1 to the controller's MaxZoomValue, ratios from 0 to 1

	float ZoomMaxRatio() const;
	float ZoomValue() const;
	float ZoomRatio() const;
	void ZoomBySpeed(float step);
	void SetZoomValue(float ratio);
	void ResetZoom() { SetZoomValue(0); }
	void ZoomIn() { _zoom.Start(ZoomToEnd(1)); }
	void ZoomOut() { _zoom.Start(ZoomToEnd(-1)); }
	/// Sinks the pivot as the zoom grows, so that the head comes to the middle of the screen.
	void UpdateUnitPosition();

	/// When a touch begins on the controller.
	void SetTouchCallback(std::function<void()> callback);
	/// After a pinch step, and after a character has been loaded.
	void SetZoomCallback(std::function<void()> callback);
	void ClearLoadPathList() { _loadedPaths.Forget(); }

protected:
	void OnCreated() override;
	void OnFrame() override;
	void OnDeactivated() override;
	void OnLeaveScene(eSceneType next) override;

private:
	struct Entry
	{
		Ref<LobbyUnitController> controller;
		Ref<LobbyUnit> unit;
		std::string shown; // kind, model and event name: the key for re-use
		cLobbyUnitInfo info;
		float zoom = 1;
		float manualOffset = 0; // of the player's vertical drag
		std::function<void()> onTouch;
		std::function<void()> onZoom;
		TaskSlot load;
	};

	Light& StageLight();
	Entry* Find(const LobbyUnitController& controller);
	/// The current entry, if it is that controller's and the controller is alive.
	Entry* Resolve(const LobbyUnitController& controller);
	void Remove(Entry& entry);
	/// Whether the entry shows that model already; if not, its old one is destroyed.
	static bool Reuse(Entry& entry, std::string key);
	void LookUpInfo(Entry& entry, LightStatus light, std::string_view aniEvent, bool isBoss);
	Task Load(Entry& entry, std::string model, TaskOf<LobbyUnit*> spawn, eAnimation awakeAnim, float colorRatio);
	void RefreshUnit(Entry& entry);
	void Frame(Entry& entry) const;
	Task PlayInTurn(eAnimation start, eAnimation end);

	void ApplyZoom(float value);
	Task ZoomToEnd(float direction);
	void ReadDrag(const std::vector<Touch>& touches);
	void ReadPinch(const std::vector<Touch>& touches);

	std::list<Entry> _entries;
	Entry* _current = nullptr;
	Ref<Light> _light;
	LoadedPaths _loadedPaths;
	bool _isDragging = false;
	bool _isPinching = false;
	Vec2 _lastTouch{ 0 };
	float _lastPinchDistance = 0;
	TaskSlot _animation;
	TaskSlot _zoom;
};
