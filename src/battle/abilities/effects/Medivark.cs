/*
 * Supplies the base revive effect with a target filter, a chance that is the same at each level,
 * and health that depends on the level.
 */
namespace KalnBattle;

/// <summary>Gives the owner a chance to revive adjacent friends.</summary>
public sealed class Medivark_ReviveEffect() : ReviveEffect(TurnsEnabled.Both, TriggeredAbilityType.Medivark)
{
    /// <summary>
    /// Both conditions must hold, so a friend that is not adjacent is left out.
    /// </summary>
    protected override AbilityTrigger CreateTargetFilter() =>
        DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.OnlyTargetable);

    protected override int GetReviveChance() => Config.GetNumberConstant(Const.chance);
    protected override int GetReviveHP(AbilityState abilityState) => Config.GetVariableForLevel(Var.hp, abilityState);
}
