using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The unit falls from the sky onto an unexpected tile.</summary>
[Shows(TriggeredAbilityType.FlarretsStrike)]
public sealed class FlarretsStrikeVisuals : StyledPassiveVisuals
{
    private const float FallTime = 0.35f, Height = 14;
    protected override bool Shakes => true;

    /// <summary>The tile where the unit lands. It is null when the unit leaves the board, and in the outer group, which only announces the ability.</summary>
    private TileView? Landing => GetStepMessage(StepType.RemoveUnitFromTiles) != null
        ? null
        : Utils.Stream.Info.GetTile(GetStepMessage(StepType.OverrideMovementTarget) ?? GetInfoMessage(0), TagKey.Unit_Foot_Tile_Id_1);

    protected override IEnumerator ExecuteInternal()
    {
        if (Landing is not { } tile || Caster.IsNullOrDisposed()) yield break;
        Utils.Actions.Flyout.Ability(Caster, nameof(TriggeredAbilityType.FlarretsStrike), isActive: false);
        ShowAt(tile, "aim");
        ShowSign(Sign, tile);
        var end = Caster.CalculatePositionBasedOnTile(tile);
        Caster.UpdatePosition(end + new Vector3(0, Height, 0));
        Utils.Flow.Execute.ExecuteMessagesInSequence(GetEffectMessages(EffectType.FlarretsStrike_TeleportingIn));
        Utils.Effects.Sound.PlaySfx(AbilityArt.Sound(Name, Element));
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, Caster.Position, end, FallTime);
        Crash(tile);
    }
}

/// <summary>The unit is invisible beside the board until it attacks.</summary>
[Shows(EffectType.FlarretsStrike_TeleportingIn)]
public sealed class FlarretsStrikeEffectVisuals : DefaultUnitEffectVisuals
{
    private const float FadeTime = 0.25f;

    protected override IEnumerator DeactivateEffectInternal()
    {
        ShowUnit();
        yield break;
    }

    private void ShowUnit()
    {
        if (TargetUnit == null) return;
        TargetUnit.GetVisualElement("RocketFX")?.SetActive(true);
        TargetUnit.PlayFadeIn(fadeTime: FadeTime);
        TargetUnit.ShowHealthAndArmorBar();
        Utils.Actions.Animate.SetAnimatorTrigger(TargetUnit, "InitSpawnPose");
        Utils.Actions.Animate.SetAnimatorTrigger(TargetUnit, "Spawn");
    }
}
