using Engine;

namespace Art;

/// <summary>Keeps the moment of a hit beside the struck body, on the side from which the blow comes, wherever the attacker stands: over the body it would cover the face. The depth axis of the effect points away from the attacker.</summary>
internal sealed class BesideBody : Behaviour
{
    [Setting] internal float Far;

    protected override void OnEnabled()
    {
        if (Transform.Parent is not { } effect || Camera.Main is not { } camera) return;
        var (right, size) = (camera.Transform.Right, effect.WorldScale.X);
        Transform.Position = effect.Position + right * (Vector3.Dot(effect.Forward, right) > 0 ? -Far : Far) * size;
        // A heavy hit would hide the whole body, so the star grows less than its effect.
        Transform.LocalScale = new(MathF.Pow(size, -0.8f));
    }
}
