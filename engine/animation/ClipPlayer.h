#pragma once

#include "engine/animation/Animation.h"
#include "engine/animation/Rig.h"

/// Plays one clip at a time on its object: screens that open and close, banners, simple effects.
class ClipPlayer : public Mover
{
public:
	FIELDS(ClipPlayer, files, playsAtOnce, ignoresTimeScale)

	ClipPlayer();

	// Its clips, in the order in which they came

	void AddClip(ClipPtr clip);
	void RemoveClip(std::string_view name);
	std::vector<std::string> ClipNames();
	/// Null when it has no clip of that name. Without a name: the first one.
	ClipPtr FindClip(std::string_view name = {});
	/// Seconds; 0 when it has no such clip.
	float Length(std::string_view name = {});

	// Playing

	/// From the start, which shows at once. False when it has no such clip. On an inactive object it goes on when that is
	/// activated, and does not count as playing before.
	bool Play(std::string_view name = {});
	/// Everything stays as it stands.
	void Stop() { _playing = _waits = false; }
	bool IsPlaying() const { return _playing; }
	bool IsPlaying(std::string_view name) const;

	/// 0 at the start, 1 at the end, more after that while a clip loops.
	float NormalizedTime() const;
	/// Shows that moment at once, also while time stands still. At the end a clip that does not loop is over.
	void SetNormalizedTime(float time);
	/// Shows a moment of any clip without playing it.
	bool Show(std::string_view name, float normalizedTime);

	float speed = 1;

	std::vector<std::string> files; // addresses of .anim files
	bool playsAtOnce = false;       // the first clip, whenever the object is activated

protected:
	void Move(float seconds) override;
	void OnActivated() override;
	void OnDeactivated() override;
	void OnCloned(const Component& original) override;

private:
	struct Entry
	{
		Entry(Object& root, ClipPtr played);
		Rig rig; // of its own: a clip touches only what it moves
		Rig::Binding binding;
	};
	struct Named
	{
		ClipPtr clip;
		std::shared_ptr<Entry> entry; // made when the clip is first shown
	};

	void LoadFiles();
	Named* Find(std::string_view name);
	std::shared_ptr<Entry> EntryOf(std::string_view name);
	static void Show(Entry& entry, float time);
	void CallEvents(const Clip& clip, double from, double to);

	std::vector<Named> _clips;
	std::shared_ptr<Entry> _current;
	double _time = 0; // seconds; some clips loop for days
	bool _playing = false;
	bool _waits = false; // for its object to be activated
	bool _isNew = false; // the start has not been on the screen yet
	bool _loaded = false;
};
