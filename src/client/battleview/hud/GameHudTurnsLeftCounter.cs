using Art;
using Engine;
using Engine.Views;

namespace KalnClient;

/// <summary>Has a light for each turn of the battle, which goes out when the turn is over. That of the current turn blinks.</summary>
public sealed class GameHudTurnsLeftCounter : Behaviour
{
    private const float Width = 12, Height = 6, Gap = 4, SecondsOfBlink = 0.5f;

    private readonly List<Image> _turns = [];
    private int _left = -1;

    /// <summary>Resets the counter for a new battle.</summary>
    public void Init()
    {
        foreach (var turn in _turns) Destroy(turn.SceneObject);
        _turns.Clear();
        _left = -1;
    }

    public void UpdateYo(int left)
    {
        // The loss of a turn is animated.
        if (_left >= 0 && left != _left)
        {
            this.Pop(0, 1.5f);
            var light = Parts.Light("gold", this, Align.MiddleCenter, 0, 0, 260, 120);
            light.Transform.SiblingIndex = 0;
            Tween.To(light, () => 0.8f, alpha => light.Color = light.Color.WithAlpha(alpha), 0f, 0.7f).OnDone(() => Destroy(light.SceneObject));
        }
        _left = left;
        while (_turns.Count < left) _turns.Add(Pieces.At(Shape.New<Image>("Turn", "", this), Align.MiddleCenter, 0, 0, Width, Height));
        foreach (var (i, turn) in _turns.Index())
        {
            (turn.Sprite, turn.KeepAspect, turn.RaycastTarget, turn.Color) = (Sprite.White, false, false, Theme.Color(i < left ? "gold" : "muted-30"));
            turn.RectTransform.AnchoredPosition = new((i - (_turns.Count - 1) / 2f) * (Width + Gap), 0);
        }
    }

    protected override void OnFrame()
    {
        if (_left < 1 || _left > _turns.Count) return;
        var share = 0.5f - 0.5f * MathF.Cos((float)(Clock.RealNow / SecondsOfBlink % 1) * MathF.Tau);
        _turns[_left - 1].Color = Theme.Color("gold").Mix(Theme.Color("white"), share);
    }
}
