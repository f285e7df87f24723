namespace KalnBattle;

public sealed class LordOfTheHost_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.LordOfTheHost)
{
    protected override TargetsSelector Targets => GetFastFriends(DSL, Constant(Const.range));

    /// <summary>The friends in range with the trait RapidAssault or Flying.</summary>
    internal static TargetsSelector GetFastFriends(DSLFactory dsl, IAmountFormula range)
    {
        var friends = dsl.SurroundingFriends(dsl.Owner, range, unique: true);
        return dsl.Unique(dsl.UnitsWithTrait(friends, UnitTrait.RapidAssault) + dsl.UnitsWithTrait(friends, UnitTrait.Flying));
    }

    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksInMelee, by: DSL.Effect) with { AbilityOrEffect = null };
}

/// <summary>Gives friends in range with the trait RapidAssault or Flying extra hits while they have little health.</summary>
public sealed class LordOfTheHost_ExtraHitEffect() : StaticStatModifierEffect(TriggeredAbilityType.LordOfTheHost)
{
    protected override TargetsSelector Targets => DSL.Filter(
        LordOfTheHost_ExtraDamageEffect.GetFastFriends(DSL, Constant(Const.range)),
        !DSL.AmountIsGreater(DSL.StatAmount(DSL.ActiveTarget, StatType.Health, StatPart.CurrentPct), Constant(Const.healthPct)));
}
