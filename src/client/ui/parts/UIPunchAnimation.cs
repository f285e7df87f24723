using Engine;

namespace KalnClient;

/// <summary>A short jump that draws the eye.</summary>
public sealed class UIPunchAnimation : Behaviour
{
    private const float Seconds = 0.35f, Size = 0.35f;
    private Tween? _jump;

    public void Trigger()
    {
        _jump?.Destroy();
        var way = 0f;
        _jump = Tween.To(this, () => way, value =>
        {
            way = value;
            var scale = 1 + Size * MathF.Sin(value * MathF.PI);
            Transform.LocalScale = new(scale, scale, 1);
        }, 1, Seconds);
    }
}
