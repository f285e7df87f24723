/*
 * Grants an armour modifier and a block chance override, and supplies the condition that tells in
 * which rounds they count. The grant does not check the round itself, so the alternation rests on
 * GetEffectActiveCondition.
 */
namespace KalnBattle;

/// <summary>Gives the owner more armour and a higher chance to block in every other round.</summary>
public sealed class ReinforcedHiveNodeAbility : InitGrant
{
    /// <summary>
    /// One is added before the test, so the condition holds for an even number of started rounds: 1
    /// gives 2 and fails, 2 gives 3 and passes.
    /// </summary>
    public static AbilityTrigger GetEffectActiveCondition(DSLFactory dsl) => dsl.AmountIsOdd(dsl.Sum(dsl.RoundsStarted(dsl.Owner), dsl.One));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var armor = DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.FixedArmor, StatPart.Initial), Constant(Const.extraArmorPct));
        return DSL.AddStaticStatModifierEffectToOwner(EffectType.ReinforcedHiveNode_ExtraArmor, StatType.FixedArmor, armor)
            & DSL.AddStatOverrideEffectToOwner(EffectType.ReinforcedHiveNode_ExtraBlock, StatType.BlockChance, Constant(Const.blockChance));
    }
}
