using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The captured unit shrinks and floats until the bars break.</summary>
[Shows(EffectType.GlimbrassCage_Effect)]
public sealed class GlimbrassCageEffectVisuals : WearingEffectVisuals
{
    private const float Size = 1.45f, Height = 2, Behind = 2, TargetUnitCagedSize = 2, TargetUnitCagedHeight = 1.5f, SmallestShare = 0.6f, SecondsToShrink = 0.2f;

    private Transform? _caged;
    private Vector3 _originalUnitScale;
    private Tween? _resizing;

    protected override SceneObject PutOn(UnitView? unit)
    {
        // The bars stand behind the unit. In front of it they would hide its face for several rounds.
        var behind = Views.GameCamera?.MainCamera is { } camera && camera != null ? camera.Transform.Forward * Behind : default;
        var cage = Utils.Effects.Instantiate.InstantiateEffectAt(AbilityArt.Thing("cage", Element, Gesture.Fly), unit!.Position + new Vector3(0, Height, 0) + behind);
        cage.Transform.SetParent(unit.ContainerTransform);
        // The template points ahead like a flying object, so it is turned upright.
        (cage.Transform.Rotation, cage.Transform.LocalScale) = (Turn.About(Vector3.UnitX, -90), new(Size));
        if (unit.UnitSceneObject is not { } body) return cage;
        // A unit that is captured again may still be growing back.
        _resizing?.Finish();
        (_caged, _originalUnitScale) = (body.Transform, body.Transform.LocalScale);
        _resizing = _caged.scaleTo(SecondsToShrink, _originalUnitScale * Math.Clamp(TargetUnitCagedSize / MathF.Max(CalculateUnitSize(body), 0.01f), SmallestShare, 1)).OnBattleTime();
        _caged.LocalPosition += new Vector3(0, TargetUnitCagedHeight, 0);
        return cage;
    }

    protected override void TakeOff()
    {
        base.TakeOff();
        if (_caged is { } free && free != null)
        {
            _resizing?.Destroy();
            _resizing = free.scaleTo(SecondsToShrink, _originalUnitScale).OnBattleTime();
            free.LocalPosition -= new Vector3(0, TargetUnitCagedHeight, 0);
        }
        _caged = null;
    }

    /// <summary>The model gets its usual size again, because it may be reused for another unit.</summary>
    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        _resizing?.Finish();
    }

    /// <summary>The length of the model's longest side.</summary>
    private static float CalculateUnitSize(SceneObject body) => body.GetInChildren<Renderer>().Select(part => part.Bounds.Size).Aggregate(0f, static (most, size) => MathF.Max(most, MathF.Max(size.X, MathF.Max(size.Y, size.Z))));

    protected override IEnumerator LoseEffectInternal()
    {
        if (!HasAnotherEffect) this.ShowAt(TargetUnit, "burst", Element);
        return base.LoseEffectInternal();
    }
}
