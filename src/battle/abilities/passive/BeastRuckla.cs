/*
 * Grants its owner extra damage and a configured chance to block, where the blocked damage is a
 * percentage of the owner's own maximum health.
 */
namespace KalnBattle;

public sealed class BeastRucklaAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var blockDamage = DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Maximum), Constant(Const.blockDmgPct));
        return AddToOwner(EffectType.BeastRuckla_ExtraDmg)
            & DSL.AddExtraBlockEffectToOwner(EffectType.BeastRuckla_ExtraBlock, Constant(Const.blockChance), blockDamage);
    }
}
