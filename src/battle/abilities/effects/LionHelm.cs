/*
 * Three auras that reach friends within the same range constant: a conditional damage bonus, a
 * change of block damage and a change of block chance, the last for one faction only.
 */
namespace KalnBattle;

/// <summary>Gives friends in range extra damage for overwatch shots and for counter-attacks by GrimRetribution.</summary>
public sealed class LionHelm_ExtraDmgEffect() : BonusEffect(TriggeredAbilityType.LionHelm)
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);

    /// <summary>
    /// Having the effect is not enough, as the attack must also come from it: a friend on overwatch
    /// gets nothing for an ordinary attack.
    /// </summary>
    protected override EffectBonus? AttackDamage => Plus(
        Variable(Var.extraDmg),
        OwnerAttacks &
            ((DSL.HasEffect(DSL.Owner, EffectType.Overwatch_AutoAttack) & DSL.TriggeringEffectIs(EffectType.Overwatch_AutoAttack)) |
                (DSL.HasEffect(DSL.Owner, EffectType.GrimRetribution_CounterAttack) & DSL.CurrentAbilityIs(TriggeredAbilityType.GrimRetribution))),
        by: DSL.Owner);
}

public sealed class LionHelm_ExtraBlockDamageEffect() : DynamicStatModifierEffect(TriggeredAbilityType.LionHelm, Var.blockDmg, TriggeredAbilityType.LionHelm)
{
    protected override TargetsSelector Targets => DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true);
}

public sealed class LionHelm_ExtraBlockChanceEffect() : DynamicStatModifierEffect(TriggeredAbilityType.LionHelm, Var.blockChance, TriggeredAbilityType.LionHelm)
{
    /// <summary>
    /// The faction filter narrows the friends already found in range, so those of other factions
    /// get the block damage but not the block chance.
    /// </summary>
    protected override TargetsSelector Targets =>
        DSL.UnitsFromFaction(DSL.SurroundingFriends(DSL.Owner, Constant(Const.range), unique: true), UnitFaction.Umbrathi);
}
