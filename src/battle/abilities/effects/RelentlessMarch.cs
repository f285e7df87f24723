namespace KalnBattle;

/// <summary>Gives the target one tile of extra movement. Adding the effect again does not give more.</summary>
public sealed class RelentlessMarchEffect() : BaseEffect(TriggeredAbilityType.RelentlessMarch)
{
    public static int GetExtraMovementAmount() => 1;

    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => ChangeStat(
        target, effect, new(StatType.Movement, StatPart.Modification), GetExtraMovementAmount(), selectionType: UnitSelectionType.OnlyAliveAndTargetable);

    protected override void RevertInternal(IEntity owner, IEntity target, IEntity effect) =>
        ChangeStat(target, effect, new(StatType.Movement, StatPart.ResetModification), 0);
}
