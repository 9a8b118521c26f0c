/// Makes the content readable, asks for the terms once, and downloads what this device does not have yet.
#pragma once

#include "engine/asset/Assets.h"
#include "engine/task/Task.h"

#include <string>
#include <utility>
#include <vector>

class DownloadProgress;
class TitleUIManager;

class TitlePatch
{
public:
	explicit TitlePatch(TitleUIManager& title) : _title(title) {}

	/// Loads tables and texts, and goes on.
	Task ReadContent();
	/// The terms, if the player has not agreed yet; else the patch, and then the connection to the login server. Also after a
	/// patch that ended early: what has arrived is kept.
	void GoOn();
	bool IsRunning() const { return _running.IsRunning(); }
	/// Whether the server's content has changed under the last patch: then its files must be checked again first. Asked once.
	bool TakeServerChange() { return std::exchange(_isServerChanged, false); }

private:
	TaskOf<bool> LoadData();
	const std::string& WhyNoData() const;
	Task CheckCatalog(std::string catalogName);
	Task Patch();
	TaskOf<bool> AssetLoadAndPatch();
	TaskOf<int64_t> MeasureDownload(std::vector<std::string> labels);
	TaskOf<bool> AskDownload(int64_t size);
	TaskOf<eDownloadFault> DownloadAll(std::vector<std::string> labels, int64_t size);
	void ShowProgress(const DownloadProgress& progress);
	void HideProgress();
	Task WarmUpShaders();

	TitleUIManager& _title;
	TaskSlot _running; // starting it anew ends the last one
	bool _isServerChanged = false;
};
