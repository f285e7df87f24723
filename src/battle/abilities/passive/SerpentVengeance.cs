/*
 * Spawns the configured unit on a random free tile next to the owner. Two separate events lead
 * there: damage taken by the owner and its own normal attack.
 */
namespace KalnBattle;

/// <summary>Spawns a serpent whenever the owner attacks or takes damage.</summary>
public sealed class SerpentVengeanceAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsTarget) | (DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor);

    /// <summary>
    /// Armour, attack and health are replaced by this ability's variables, so the serpent's
    /// strength follows the ability's level.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Spawn(
        DSL.Owner, DSL.RandomAdjacentFreeTile(DSL.Owner, DSL.One), Config.GetStringConstant(Const.unitId),
        new()
        {
            OverrideStats =
            [
                new(StatType.Armor, StatPart.Initial, Config.GetVariableForLevel(Var.summonArmor, abilityState)),
                new(StatType.Attack, StatPart.Initial, Config.GetVariableForLevel(Var.summonDmg, abilityState)),
                new(StatType.Health, StatPart.Initial, Config.GetVariableForLevel(Var.summonHp, abilityState)),
            ],
        });
}
