using System.Collections;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>The captured unit stands in a cage, a little smaller, until the bars break. The cage is its shield, which ends with the last of its health.</summary>
[Shows(EffectType.GlimbrassCage_Effect)]
public sealed class GlimbrassCageEffectVisuals : StyledEffectVisuals
{
    private const float TargetUnitCagedSize = 4, TargetUnitCagedHeight = 0.2f, SmallestShare = 0.85f, SecondsToShrink = 0.2f, OfGiants = 2;

    private Transform? _caged;
    private Vector3 _originalUnitScale;
    private Tween? _resizing;

    protected override IEnumerator ReceiveEffectInternal()
    {
        if (_caged == null && !TargetUnit.IsNullOrDisposed()) CreateShield(TargetUnit);
        return base.ReceiveEffectInternal();
    }

    protected override IEnumerator LoseEffectInternal()
    {
        if (!HasAnotherEffect)
        {
            RemoveShield();
            this.ShowAt(TargetUnit, "burst", Element);
        }
        return base.LoseEffectInternal();
    }

    /// <summary>The model gets its usual size again, because it may be reused for another unit.</summary>
    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        RemoveShield();
        _resizing?.Finish();
    }

    private void CreateShield(UnitView unit)
    {
        var cage = Utils.Effects.Instantiate.InstantiateShield(unit, CageArt.Get(), unit.ContainerTransform);
        if (unit.IsMultiTile) cage.Transform.LocalScale *= OfGiants;
        // The gap between the bars is in front of the face, which looks at the player.
        if (Views.GameCamera?.MainCamera is { } camera && camera != null) cage.Transform.Rotation = Turn.Towards(camera.Transform.Forward with { Y = 0 });
        // The usual bubble may be there already.
        if (unit.Shield > 0) unit.UpdateShieldView();
        if (unit.UnitSceneObject is not { } body) return;
        // A unit that is captured again may still be growing back.
        _resizing?.Finish();
        (_caged, _originalUnitScale) = (body.Transform, body.Transform.LocalScale);
        _resizing = _caged.scaleTo(SecondsToShrink, _originalUnitScale * Math.Clamp(TargetUnitCagedSize / MathF.Max(CalculateUnitSize(body), 0.01f), SmallestShare, 1)).OnBattleTime();
        _caged.LocalPosition += new Vector3(0, TargetUnitCagedHeight, 0);
        unit.PooledView.IsCaptive = true;
    }

    /// <summary>The cage itself breaks as the unit's shield does.</summary>
    private void RemoveShield()
    {
        if (_caged is { } free && free != null)
        {
            _resizing?.Destroy();
            _resizing = free.scaleTo(SecondsToShrink, _originalUnitScale).OnBattleTime();
            free.LocalPosition -= new Vector3(0, TargetUnitCagedHeight, 0);
            if (!TargetUnit.IsNullOrDisposed() && TargetUnit.PooledView is { } view) view.IsCaptive = false;
        }
        _caged = null;
    }

    /// <summary>The length of the model's longest side.</summary>
    private static float CalculateUnitSize(SceneObject body) => body.GetInChildren<Renderer>().Select(part => part.Bounds.Size).Aggregate(0f, static (most, size) => MathF.Max(most, MathF.Max(size.X, MathF.Max(size.Y, size.Z))));
}
