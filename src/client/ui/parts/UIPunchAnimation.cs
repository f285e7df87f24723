using Engine;

namespace KalnClient;

/// <summary>A short jump that draws the eye, and swings out.</summary>
public sealed class UIPunchAnimation : Behaviour
{
    private const float Duration = 0.75f, Largest = 1.5f;
    private Tween? _jump;

    /// <summary>Once more begins anew.</summary>
    public void Trigger()
    {
        _jump?.Finish();
        _jump = Tween.To(Transform, () => Transform.LocalScale, scale => Transform.LocalScale = scale, new Vector3(Largest, Largest, 1), Duration, Ease.Punch);
    }
}
