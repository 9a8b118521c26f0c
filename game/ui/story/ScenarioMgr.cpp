/*
 * Loads story scripts, plays them and leads the player back. Relation and event stories wait in
 * NovelInfo while the scene changes, and VisualNovelUIManager::Init opens them there;
 * PlayStageStory opens the same popup over the present screens and waits for it to go. Both ways
 * note the kind of story before it opens, and OnPopupEnd chooses the way back by it. An unreadable
 * script ends in a message instead.
 */
#include "game/ui/story/ScenarioMgr.h"

#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/requests/UnitRequests.h"
#include "game/rules/BookLists.h"
#include "game/rules/StageProgress.h"
#include "game/screens/CommonUIManager.h"
#include "game/state/BookData.h"
#include "game/tables/Scenario_TremTable.h"
#include "game/ui/common/Messages.h"
#include "game/ui/common/UIMessagePopup.h"
#include "game/ui/story/UIStoryPopup.h"

// Both are defined here because the header only declares TermParam, and the vector of them needs
// the full type to be destroyed.
ScenarioMgr::ScenarioMgr() = default;
ScenarioMgr::~ScenarioMgr() = default;

void ScenarioMgr::OnCreated()
{
	MonoSingleton::OnCreated();
	// NovelInfo and the kind of story must outlast the change to the story scene and back.
	KeepAcrossScenes();
}

// Starting --------------------------------------------------------------------------------------------------------------

std::shared_ptr<VisualNovelInfo> ScenarioMgr::LoadScript(const std::string& id) const
{
	// A missing asset and an error while parsing both end as a logged null, so callers need just
	// one test.
	try
	{
		const auto bytes = ResourceMgr::Instance().LoadAsset<AssetBytes>(id + ".txt", Application::Instance().ResType());
		if (!bytes)
			throw std::runtime_error("There is no such script.");
		return std::make_shared<VisualNovelInfo>(
			bytes->View(), ScriptContext{ FLocalizeString::Instance().Language(), &_scenarioTrems });
	}
	catch (const std::exception& error)
	{
		Log::Error("The story '" + id + "' cannot be read. " + error.what());
		return nullptr;
	}
}

std::string ScenarioMgr::FirstWords(const std::string& id) const
{
	// Lines without a speaker's name are passed over. The result is empty if the script cannot be
	// read or nobody in it has a name.
	if (const std::shared_ptr<VisualNovelInfo> script = LoadScript(id))
		for (const auto& command : script->Data)
			if (const auto* talk = dynamic_cast<const VN_Talk*>(command.get()); talk && !talk->Name.empty())
				return talk->Name + ": " + talk->Desc;
	return "";
}

void ScenarioMgr::ShowRelationVisualNovel(const RelationData& data)
{
	const std::shared_ptr<VisualNovelInfo> script = LoadScript(data.TableData->StoryID.Str());
	if (script)
	{
		script->MainTitle = Text(data.TableData->Name);
		script->SubTitle = Text("VisualNovel_RelationTitle");
		script->Summary = Text(data.TableData->StoryID.Str() + "_Summary");
	}
	// Zero means that no reward is due. It is set even for a null script, since OpenInStoryScene
	// then clears it again and shows the message.
	_relationWithReward = data.IsCanGetReward() ? data.TableData->ID : 0;
	StartTask(OpenInStoryScene(script, eVisualNovelType::BookRelation));
}

void ScenarioMgr::ShowEventVisualNovel(const std::string& id)
{
	const std::shared_ptr<VisualNovelInfo> script = LoadScript(id);
	if (script)
	{
		script->MainTitle = Text("VisualNovel_EventStory");
		script->Summary = Text(id + "_Summary");
	}
	// Kept until OnPopupEnd marks this story as read.
	_eventStory = id;
	StartTask(OpenInStoryScene(script, eVisualNovelType::EventStory));
}

static std::string EventStoryKey(const std::string& id)
{
	// The player's UUID is part of the key, so accounts that share a device keep separate marks.
	// Reading and writing must both use this key.
	return Format("ReadEventStory.{0}.{1}", GameInfo::Instance().UserData.UUID, id);
}

bool ScenarioMgr::HasReadEventStory(const std::string& id) const
{
	return GameInfo::Instance().Settings.Store().Has(EventStoryKey(id));
}

Task ScenarioMgr::OpenInStoryScene(std::shared_ptr<VisualNovelInfo> script, eVisualNovelType type)
{
	if (!script)
	{
		ResetData();
		ShowMessage(Text("NoticeTitle"), Text("Story_Unreadable"));
		co_return;
	}
	// Both must be set before the scene loads: its Init reads NovelInfo, and OnPopupEnd reads the
	// type.
	NovelInfo = script;
	_curScenarioType = type;
	co_await NextFrame();
	Application::Instance().LoadScene(eSceneType::VisualNovel);
}

/// Over before a question could be read. A guardian has more to say, and tells his trick.
static bool IsBrief(const VisualNovelInfo& script)
{
	constexpr int kMostLines = 5;
	// Only talk commands count, whatever else the script holds: five of them are still brief, six
	// are not.
	return std::ranges::count_if(script.Data, [](const auto& command) { return dynamic_cast<const VN_Talk*>(command.get()); }) <=
		kMostLines;
}

/// A stage's story is its chapter's prologue or epilogue, or a few words before a lesson.
static void NameAfterStage(VisualNovelInfo& script, const std::string& storyId)
{
	// The first match ends the search. A story that belongs to no chapter leaves the script
	// without titles.
	for (const ChapterStories& stories : GetChapterStories(GameInfo::Instance()))
		for (const StageStory& story : stories.stories)
		{
			if (story.Id() != storyId)
				continue;
			const StageChapterRow& chapter = *stories.chapter;
			const bool isPrologue = stories.IsPrologue(story);
			const bool isEpilogue = stories.IsEpilogue(story);
			script.MainTitle = Text(chapter.Name);
			if (!isPrologue && !isEpilogue)
			{
				script.SubTitle = Text("ChapterStageName_Tag", chapter.Chapter, story.stage->Section);
				script.IsBrief = IsBrief(script);
				// Later it is only heard again.
				script.LeadsToBattle = !story.isAfter && !IsStageClear(GameInfo::Instance(), story.stage);
				// A brief story is given no summary.
				if (!script.IsBrief)
					script.Summary = Text(storyId + "_Summary");
			}
			else
			{
				script.SubTitle = Text(isPrologue ? "Story_Prologue" : "Story_Epilogue");
				script.Summary = Text(isPrologue ? chapter.PrologueDesc : chapter.EpilogueDesc);
			}
			return;
		}
}

Task ScenarioMgr::PlayStageStory(std::string storyId)
{
	// The screen manager may be gone after a wait, so it is tested again each time before it is
	// used.
	const Ref<FManager> screens = FManager::Instance();
	if (const std::shared_ptr<VisualNovelInfo> script = LoadScript(storyId))
	{
		NameAfterStage(*script, storyId);
		NovelInfo = script;
		// With this type OnPopupEnd just hides the popup and changes no scene.
		_curScenarioType = eVisualNovelType::VN_Test;
		const TaskHandle opening = screens->ShowUI<UIStoryPopup>([script](UIStoryPopup& popup) { popup.SetStoryData(script); });
		const eTaskEnd end = co_await opening;
		// The opening task ends when the popup is up, not when the story is over. Waiting for the
		// popup to go makes the caller resume after the story.
		while (screens && screens->IsActiveUI<UIStoryPopup>())
			co_await NextFrame();
		// Reaching past this means that the popup failed to open, which gets the same message as a
		// script that could not be loaded.
		if (!screens || end == eTaskEnd::Done)
			co_return;
	}
	const TaskHandle message = screens->ShowUI<UIMessagePopup>([](UIMessagePopup& popup) {
		popup.SetData(Text("NoticeTitle"), Text("Story_Unreadable"));
		popup.SetConfirmButton(Text("Confirm"));
	});
	// The message counts as pending while it is still opening too; testing IsActiveUI alone could
	// end the wait before it appears.
	while (screens && (message.IsRunning() || screens->IsActiveUI<UIMessagePopup>()))
		co_await NextFrame();
}

// Ending ----------------------------------------------------------------------------------------------------------------

/// A story that is over at once ends while its scene still loads, and a second change would be ignored.
static Task ReturnWhenLoaded(eMoveToUI screen)
{
	while (Application::Instance().IsLoadingScene())
		co_await NextFrame();
	GameInfo::Notes().MoveToLobby(screen);
}

Task ScenarioMgr::ReturnToBook(int relationId)
{
	if (relationId != 0)
	{
		// The reward is fetched before the move, so that the book finds it on arrival. A reply
		// that failed in another way than by timing out still leads back to the book.
		const Reply reply = co_await Send_GetRelationReward(relationId);
		if (reply.end == eRequestEnd::TimedOut) // the title comes next
			co_return;
	}
	else
		GameInfo::Notes().RewardList.clear(); // the book shows what it finds there
	co_await ReturnWhenLoaded(eMoveToUI::BookRelation);
}

void ScenarioMgr::OnPopupEnd()
{
	// Copied first, because ResetData clears both. It runs before the switch so that whatever
	// starts there finds no story running.
	const eVisualNovelType type = _curScenarioType;
	const int relationId = _relationWithReward;
	ResetData();
	switch (type)
	{
	case eVisualNovelType::VN_Test:
		FManager::Instance().HideUI<UIStoryPopup>();
		break;
	case eVisualNovelType::EventStory:
		GameInfo::Instance().Settings.Store().SetText(EventStoryKey(_eventStory), "1");
		StartTask(ReturnWhenLoaded(eMoveToUI::EventStory));
		break;
	case eVisualNovelType::BookRelation:
		StartTask(ReturnToBook(relationId));
		break;
	// No story was noted, so the way leads to the lobby screen set in LobbyOpenUI.
	case eVisualNovelType::None:
		StartTask(ReturnWhenLoaded(GameInfo::Instance().LobbyOpenUI));
		break;
	}
}

void ScenarioMgr::ResetData()
{
	// Leaves _eventStory alone, since OnPopupEnd still needs it after this call.
	_curScenarioType = eVisualNovelType::None;
	_relationWithReward = 0;
	NovelInfo.reset();
}

// The story scene -------------------------------------------------------------------------------------------------------

void VisualNovelUIManager::OnSceneStart()
{
	// Set before the base method, so that what starts there already finds the story scene's type.
	if (Application::Instance().SceneType != eSceneType::VisualNovel)
		Application::Instance().SetSceneType(eSceneType::VisualNovel);
	FManager::OnSceneStart();
}

Task VisualNovelUIManager::Init()
{
	co_await FManager::Init();
	GetWorld().SetTimeScale(1);
	AppMgr::Instance().SetMultiTouch(false);
	// This copy keeps the script alive while the popup opens, even if ResetData empties NovelInfo
	// meanwhile.
	if (const std::shared_ptr<const VisualNovelInfo> script = ScenarioMgr::Instance().NovelInfo)
	{
		// The black cover lasts as long as this handle, so it lifts at the end of the block, once
		// the popup has finished opening.
		const std::shared_ptr<void> block = CommonUIManager::Instance().HoldBlock(eBlockType::Black);
		const TaskHandle opening = ShowUI<UIStoryPopup>([script](UIStoryPopup& popup) { popup.SetStoryData(script); });
		co_await opening;
	}
	// Covers both a scene without a script and a popup that did not open. Confirming calls
	// OnPopupEnd, without which the player would be left in an empty scene.
	if (!IsActiveUI<UIStoryPopup>())
		CommonUIManager::Instance().ShowSystemConfirm(Text("Story_Unreadable"), [] { ScenarioMgr::Instance().OnPopupEnd(); });
}
