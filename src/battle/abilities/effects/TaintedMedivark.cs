namespace KalnBattle;

/// <summary>Saves only its own kind, but even from the worst blows.</summary>
public sealed class TaintedMedivark_ReviveEffect() : ReviveEffect(TurnsEnabled.Both, TriggeredAbilityType.TaintedMedivark)
{
    protected override bool ReviveOnOverkill => true;

    protected override AbilityTrigger CreateTargetFilter() =>
        DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.HasTrait(DSL.Target, UnitTrait.Chaos)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable);

    protected override int GetReviveChance() => Config.GetNumberConstant(Const.chance);
    protected override int GetReviveHP(AbilityState abilityState) => Config.GetVariableForLevel(Var.hp, abilityState);
}
