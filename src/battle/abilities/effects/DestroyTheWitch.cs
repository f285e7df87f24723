namespace KalnBattle;

/// <summary>Against thessiks, while there are any.</summary>
public sealed class DestroyTheWitch_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.DestroyTheWitch)
{
    protected override AbilityTrigger ActiveWhen => AreThereThessiks(DSL);

    internal static AbilityTrigger AreThereThessiks(DSLFactory dsl) =>
        dsl.AmountIsGreaterThanZero(dsl.UnitsWithTrait(dsl.Enemies(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.Thessik));

    protected override TargetsSelector Targets => DSL.Unique(DSL.SurroundingFriends(DSL.Owner, 1, unique: true) + DSL.Owner);
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksInMelee & TargetHas(UnitTrait.Thessik));
}

/// <summary>While there are thessiks to hunt. Whoever adds it says how far.</summary>
public sealed class DestroyTheWitch_ExtraMoveEffect() : StaticStatModifierEffect(TriggeredAbilityType.DestroyTheWitch)
{
    protected override AbilityTrigger ActiveWhen => DestroyTheWitch_ExtraDamageEffect.AreThereThessiks(DSL);
}
