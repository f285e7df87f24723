/*
 * Builds the replacement for the owner in CreateBehaviour, while the moment of the change is left
 * to the inherited trigger; the stats passed along are read at the level held in abilityState.
 */
namespace KalnBattle;

/// <summary>Replaces the owner by its next form, with stats from this ability's configuration.</summary>
public sealed class EvolutionOverrideAbility : HeadStartEvolutionAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Only armor may fall back to a default. The one value fills both parts, so the new form
        // starts with full armor.
        var armor = Config.GetVariableForLevel(Var.summonArmor, abilityState, fallbackToDefault: true);
        return DSL.ReplaceUnit(DSL.Owner, Config.GetStringConstant(Const.unitToSpawn), new()
        {
            OverrideStats =
            [
                .. SpawnStats.AttackAndHealth(
                    Config.GetVariableForLevel(Var.summonDmg, abilityState), Config.GetVariableForLevel(Var.summonHp, abilityState)),
                new(StatType.Armor, StatPart.Current, armor),
                new(StatType.Armor, StatPart.Maximum, armor),
                .. AActiveAbility.PassiveLevel(abilityState), .. AActiveAbility.ActiveLevel(abilityState),
            ],
        });
    }
}
