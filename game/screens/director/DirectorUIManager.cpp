/*
 * Finds, loads and plays cut-scenes in place of the screens. A story id leads to a prefab with a
 * director or else to StoryPlayer; GetDirector loads the prefab behind a black block, keeps it by
 * path and puts the screens away. PlayToEnd then waits for the end or a skip, and a guard object
 * brings the screens back however the wait ends.
 */
#include "game/screens/director/DirectorUIManager.h"

#include "engine/core/Log.h"
#include "game/base/Application.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/FManager.h"
#include "game/screens/director/StoryPlayer.h"
#include "game/services/ResourceMgr.h"
#include "game/services/SoundManager.h"

static constexpr int kScenarioCameraOrder = 3; // above the scene, below the screens

static std::string ScenarioAddress(const std::string& storyId) { return "Prologue_Epilogue/" + storyId + ".prefab"; }

static bool HasCutScene(const std::string& storyId)
{
	return AddressableMgr::Instance().AddressableResourceExists(ScenarioAddress(storyId));
}

static bool HasScript(const std::string& storyId)
{
	return AddressableMgr::Instance().AddressableResourceExists(storyId + ".txt");
}

bool DirectorUIManager::HasScenario(const std::string& storyId) { return HasCutScene(storyId) || HasScript(storyId); }

TaskOf<Director*> DirectorUIManager::GetDirector(std::string path, bool stopsMusic)
{
	// The manager may be destroyed while the asset loads; this reference then turns null and no
	// member is touched.
	const Ref<DirectorUIManager> self = this;
	// Held by a local, so each way out of the task lets go of it.
	const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock(eBlockType::Black);
	// A failed load leaves an empty entry, and a destroyed director reads as empty, so in both
	// cases the next call loads again.
	Ref<Director> director = _directorDic[path];
	if (!director)
	{
		Object* made = co_await ResourceMgr::Instance().CreateAssetAsync(path, Application::Instance().ResType(), Owner());
		if (!self)
			co_return nullptr;
		if (made != nullptr)
		{
			made->ResetLocalPose();
			made->SetActive(false);
			director = _directorDic[path] = made->Find<Director>();
		}
	}
	if (!director)
	{
		Log::Error("There is no cut-scene '" + path + "'.");
		co_return nullptr;
	}
	co_await director->Init();
	// Only now, when there is something to play: a failed load leaves the screens as they are.
	if (FManager* screens = FManager::Find())
		screens->DeactiveAll();
	if (stopsMusic)
		SoundManager::Instance().StopBgm(false);
	co_return director.Get();
}

void DirectorUIManager::ShowButtons(eDirectorButtonType buttons)
{
	CommonUIManager::Instance().ShowDirectorCommonUI(buttons);
	if (UIDirectorCommonUnit* unit = CommonUIManager::Instance().DirectorCommonUnit())
	{
		unit->onSkip = [] { Instance().OnClick_Skip(); };
		unit->onSkipAll = [] { Instance().OnClick_SkipAll(); };
	}
}

Task DirectorUIManager::PlayToEnd(Ref<Director> director, eDirectorButtonType buttons)
{
	const Ref<DirectorUIManager> self = this;
	// Before the wait, or a skip left from an earlier play would end this one at once.
	ClearSkip();
	director->Play();
	ShowButtons(buttons);
	// A skip ends only the wait; the director itself is stopped by HideAll.
	while (self && director && !director->isEnd() && !_isSkip)
		co_await NextFrame();
}

void DirectorUIManager::HideAll()
{
	for (const auto& [path, director] : _directorDic)
		if (director)
		{
			director->StopDirector();
			// StopDirector leaves a timeline that holds its last frame visible, so it is hidden
			// here.
			director->Hide();
		}
}

void DirectorUIManager::ReturnToScreens()
{
	HideAll();
	CommonUIManager::Instance().HideDirectorCommonUI();
	if (FManager* screens = FManager::Find())
		screens->SetActiveAll();
}

namespace
{
/// However a play ends, also by cancellation, no skip button stays and the screens come back.
struct ScreensReturn
{
	~ScreensReturn()
	{
		if (manager)
			manager->ReturnToScreens();
		else if (CommonUIManager* overlays = CommonUIManager::Find())
			overlays->HideDirectorCommonUI();
	}
	Ref<DirectorUIManager> manager;
};
} // namespace

Task DirectorUIManager::PlayScenario(std::string storyId, std::function<void()> callBack)
{
	Director* director = nullptr;
	if (HasCutScene(storyId))
		director = co_await GetDirector(ScenarioAddress(storyId));
	else
		co_await StoryPlayer::Instance().PlayStageStory(storyId);
	if (director != nullptr)
	{
		// Made only once there is a director. It lives in the task's frame, so cancelling the wait
		// below destroys it too.
		const ScreensReturn guard{ this };
		if (Camera* camera = director->Owner().FindInTree<Camera>(true))
		{
			camera->cullingMask = MaskOf(eLayer::Director);
			camera->order = kScenarioCameraOrder;
		}
		co_await PlayToEnd(director, eDirectorButtonType::SKIP);
	}
	// The guard is gone by now, so the callback finds the screens back. It also runs when the
	// cut-scene could not be loaded.
	if (callBack)
		callBack();
}
