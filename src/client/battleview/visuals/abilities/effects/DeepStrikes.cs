/*
 * Visuals for units that arrive by teleport or from the sky. HalfThereEffectVisuals keeps a unit
 * faint and glowing until the effect is deactivated or lost, and then lets it appear.
 * UnseenWayEffectVisuals sets the move duration to zero while the effect is active and restores it
 * afterwards. FlarretsStrikeVisuals drops the caster onto its landing tile and executes the
 * teleport messages on the way.
 */
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// Who comes from nowhere: half there until he strikes

[Shows(EffectType.TeleportStrike_TeleportingIn)]
public sealed class TeleportStrikeEffectVisuals : HalfThereEffectVisuals;
[Shows(EffectType.FearOfTheUnseen_TeleportingIn)]
public sealed class FearOfTheUnseenEffectVisuals : HalfThereEffectVisuals;
[Shows(EffectType.TeleportStrike_Moving)]
public sealed class TeleportStrikeMovingEffectVisuals : UnseenWayEffectVisuals;
[Shows(EffectType.FearOfTheUnseen_Moving)]
public sealed class FearOfTheUnseenMovingEffectVisuals : UnseenWayEffectVisuals;

/// <summary>The unit is already where it will arrive, but nobody can touch it.</summary>
public abstract class HalfThereEffectVisuals : StyledEffectVisuals
{
    private const float Seen = 0.35f, FadeTime = 0.25f, FlightTime = 0.5f, Height = 7;
    /// <summary>
    /// Also marks that the unit has yet to appear: set on receipt, cleared by the first call of
    /// Appear.
    /// </summary>
    private SceneObject? _glow;

    protected override IEnumerator ReceiveEffectInternal()
    {
        yield return base.ReceiveEffectInternal();
        if (TargetUnit is not { IsDisposed: false }) yield break;
        // Set after the base visuals have finished. The unit stays at 35 % until Appear fades it
        // in.
        TargetUnit.GetFadeEffect()?.SetAlphaAmount(Seen);
        _glow ??= Utils.Effects.Instantiate.InstantiateEffectOn(AbilityArt.LastingEffect("aura", Element, 0.9f), TargetUnit, UnitViewPivotPoint.Base);
    }

    protected override IEnumerator DeactivateEffectInternal() => Appear();

    protected override IEnumerator LoseEffectInternal()
    {
        // Covers an effect that is lost without having been deactivated. After a deactivation the
        // glow is already null and this does nothing.
        yield return Appear();
        yield return base.LoseEffectInternal();
    }

    private IEnumerator Appear()
    {
        if (_glow == null) yield break;
        Utils.Effects.Fade.FadeOutAndDestroy(_glow);
        // Cleared before any wait, so that a second call during the flight does not play the
        // arrival twice.
        _glow = null;
        if (TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.PlayFadeIn(fadeTime: FadeTime);
        // Who can fly does not need a portal.
        if (TargetUnit.Traits.Contains(UnitTrait.Flying))
        {
            // From beyond the edge, and down.
            var place = TargetUnit.Position;
            // Starts 7 units above the fly start position and ends where the unit already stood,
            // so the board position is the same before and after.
            yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(TargetUnit, Utils.Actions.Move.GetFlyStartPositionTopBottom(TargetUnit) + new Vector3(0, Height, 0), place, FlightTime);
            this.ShowAt(TargetUnit, "dust", Element, 1.3f);
        }
        else this.ShowAt(TargetUnit, "column", Element);
    }
}

/// <summary>Its way there takes no time.</summary>
public abstract class UnseenWayEffectVisuals : StyledEffectVisuals
{
    protected override IEnumerator ActivateEffectInternal()
    {
        if (TargetUnit is not { IsDisposed: false }) yield break;
        this.ShowAt(TargetUnit, "warp", Element);
        // Stays in force until it is reset, so the movement that follows takes no time. The warp
        // is shown first, at the place the unit leaves.
        TargetUnit.SetMoveDuration(0);
    }

    protected override IEnumerator DeactivateEffectInternal()
    {
        if (TargetUnit is not { IsDisposed: false }) yield break;
        TargetUnit.ResetMoveDuration();
        // Shown at the place of arrival, as the counterpart of the warp at the start.
        this.ShowAt(TargetUnit, "warp", Element);
    }

    protected override IEnumerator LoseEffectInternal()
    {
        // Resets once more in case the effect is lost while still active; otherwise later moves
        // would take no time either.
        TargetUnit?.ResetMoveDuration();
        return base.LoseEffectInternal();
    }
}

/// <summary>From the sky to a tile where nobody expects it.</summary>
[Shows(TriggeredAbilityType.FlarretsStrike)]
public sealed class FlarretsStrikeVisuals : StyledPassiveVisuals
{
    private const float FallTime = 0.35f, Height = 14;

    /// <summary>None when it leaves the board, and in the group around the one that tells it.</summary>
    private TileView? Landing => GetStepMessage(StepType.RemoveUnitFromTiles) != null
        ? null
        : Utils.Stream.Info.GetTile(GetStepMessage(StepType.OverrideMovementTarget) ?? GetInfoMessage(0), TagKey.Unit_Foot_Tile_Id_1);

    protected override IEnumerator ExecuteInternal()
    {
        // Landing is null when a step removes the unit from its tiles. Otherwise the tile comes
        // from the movement override, or from the first info message if there is none. Leaving
        // here means that the teleport messages are not executed by this method.
        if (Landing is not { } tile || Caster!.IsNullOrDisposed()) yield break;
        Utils.Actions.Flyout.Ability(Caster, nameof(TriggeredAbilityType.FlarretsStrike), isActive: false);
        ShowAt(tile, "aim");
        ShowSign(Sign, tile);
        // Worked out before the unit is lifted, and used as the end of the fall.
        var end = Caster.CalculatePositionBasedOnTile(tile);
        // Puts the unit 14 units above its landing place at once, so that the fall can start
        // there.
        Caster.UpdatePosition(end + new Vector3(0, Height, 0));
        // Executed while the unit is in the air, before the fall is awaited.
        Utils.Flow.Execute.ExecuteMessagesInSequence(GetEffectMessages(EffectType.FlarretsStrike_TeleportingIn));
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element));
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, end, FallTime);
        Crash(tile);
    }
}
