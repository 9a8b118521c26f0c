/// Starts stories, leads back when they end, and holds the story glossary.
///
///     ScenarioMgr::Instance().ShowEventVisualNovel(row.StoryID1.Str());
///
/// Bond and event stories get a scene of their own. A stage's story plays over the lobby or the battle that goes on after it:
/// start it with DirectorUIManager::PlayScenario.
#pragma once

#include "engine/scene/Singleton.h"
#include "game/screens/FManager.h"
#include "game/screens/director/StoryPlayer.h"
#include "schema/AppEnums.h"
#include "schema/StoryEnums.h"

class Scenario_TremTable;
class VisualNovelInfo;
struct RelationData;
struct TermParam;

class ScenarioMgr : public MonoSingleton<ScenarioMgr>, public StoryPlayer
{
	COMPONENT(ScenarioMgr)

public:
	using MonoSingleton<ScenarioMgr>::Instance;
	ScenarioMgr();
	~ScenarioMgr() override;

	/// Builds the glossary in that language. False without its table.
	TaskOf<bool> LoadTable(eLANGUAGE language);
	const std::vector<TermParam>& ScenarioTrems() const { return _scenarioTrems; }
	/// Null for an unknown group.
	const TermParam* GetScenarioTremParam(int groupID) const;

	/// A script that is missing or damaged gives a message, and the player stays where he is.
	void ShowRelationVisualNovel(const RelationData& data);
	void ShowEventVisualNovel(const std::string& id);
	/// Whether this player has been through that event story, on this device.
	bool HasReadEventStory(const std::string& id) const;
	Task PlayStageStory(std::string storyId) override;
	/// The story screen has ended.
	void OnPopupEnd();
	void ResetData();

	/// Null, with a logged error, when it is missing or damaged.
	std::shared_ptr<VisualNovelInfo> LoadScript(const std::string& id) const;
	/// Who speaks first and what he says, by which the player knows the story again.
	std::string FirstWords(const std::string& id) const;

	std::shared_ptr<const VisualNovelInfo> NovelInfo;

protected:
	void OnCreated() override;

private:
	Task OpenInStoryScene(std::shared_ptr<VisualNovelInfo> script, eVisualNovelType type);
	Task ReturnToBook(int relationId);

	std::shared_ptr<const Scenario_TremTable> _tremTable;
	std::vector<TermParam> _scenarioTrems;
	eLANGUAGE _language = eLANGUAGE::KOR;
	eVisualNovelType _curScenarioType = eVisualNovelType::None;
	int _relationWithReward = 0; // of the running story, if one is due
	std::string _eventStory;     // that is running
};

/// The screen manager of the story scene: it opens the story that ScenarioMgr holds.
class VisualNovelUIManager : public FManager
{
	COMPONENT(VisualNovelUIManager)

public:
	/// Null in any other scene.
	static VisualNovelUIManager* Instance() { return dynamic_cast<VisualNovelUIManager*>(Find()); }
	Task Init() override;

protected:
	void OnSceneStart() override;
};
