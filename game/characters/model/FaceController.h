/// Facial animation: blinks, expressions and lip flap, as blend shapes laid over whatever the body's clips do with the
/// face. Shapes that a model lacks are skipped.
#pragma once

#include "engine/core/Random.h"
#include "engine/render/SkinnedRenderer.h"
#include "schema/AnimationEnums.h"

class FaceController : public Component
{
public:
	COMPONENT(FaceController)

	/// Holds the expression until another one, or an idle one, is played.
	void Play(eFaceAnimation expression);
	/// These pass by themselves.
	void Smile(float seconds = 1.6f);
	void Wince(float seconds = 0.35f);
	/// Moves the mouth for so long; 0 closes it.
	void Talk(float seconds) { _talkLeft = seconds; }

	/// Lays the face over the present weights. For an owner that disables this component and writes all shapes itself.
	void Show(float seconds);

protected:
	void OnFrame() override;
	void OnLateFrame() override;

private:
	struct Shape
	{
		Ref<SkinnedRenderer> mesh;
		int index;
		std::string name;
		float under = 0;  // what the clips had, 0 to 100
		float weight = 0; // of the expression
		float target = 0;
	};

	void Bind();
	void SetExpression(std::initializer_list<std::string_view> shapes, float seconds);
	float Blink(float seconds);
	std::string_view Vowel(float seconds, float& open);

	std::vector<Shape> _shapes;
	bool _isBound = false;
	bool _isShown = false;
	float _expressionLeft = 0;
	float _untilBlink = 0;
	float _talkLeft = 0;
	float _syllable = 0; // share of the current one
	int _vowel = 0;
	Random _random = Random::FromDevice();
};
