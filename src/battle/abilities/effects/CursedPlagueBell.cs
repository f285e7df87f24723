/*
 * Raises movement through one effect and shows that raise in advance through another. The first
 * modifies the stat of living targets and resets it on revert. The second changes no stat and just
 * reports extra range for the danger zone.
 */
namespace KalnBattle;

/// <summary>Gives the target extra movement.</summary>
public sealed class CursedPlagueBell_ExtraMoveEffect() : BaseEffect(TriggeredAbilityType.CursedPlagueBell)
{
    public int GetExtraMovementAmount() => Config.GetNumberConstant(Const.extraMovement);

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.Modification), GetExtraMovementAmount(), selectionType: UnitSelectionType.OnlyAlive);

    /// <summary>
    /// Goes through ResetModification with 0 instead of subtracting the amount that was added.
    /// </summary>
    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.ResetModification), 0, selectionType: UnitSelectionType.OnlyAlive);
}

/// <summary>Includes the extra movement of the next turn in the danger zone that enemies are shown.</summary>
public sealed class CursedPlagueBell_DangerZoneEffect() : BaseEffect(TriggeredAbilityType.CursedPlagueBell)
{
    private AbilityTrigger OwnerIsActor => field ??= DSL.OwnerIsActor;

    protected override TargetsSelector Targets => CursedPlagueBellMovementAbility.GetTargetsSelector(DSL, isDangerZone: true);

    /// <summary>
    /// Reads the same constant as the movement effect, and has to, or the danger zone would differ
    /// from the real reach.
    /// </summary>
    public int GetExtraMovementAmount() => Config.GetNumberConstant(Const.extraMovement);

    protected override EffectRangeBonus? CreateRangeBonusForDangerZone(AbilityState abilityState, IEntity owner, IEntity effect) =>
        new() { Trigger = OwnerIsActor, ExtraRange = GetExtraMovementAmount() };
}
