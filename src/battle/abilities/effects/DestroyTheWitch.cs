namespace KalnBattle;

/// <summary>The owner and adjacent friends deal more damage to thessiks in melee, while there are any.</summary>
public sealed class DestroyTheWitch_ExtraDamageEffect() : BonusEffect(TriggeredAbilityType.DestroyTheWitch)
{
    protected override AbilityTrigger ActiveWhen => AreThereThessiks(DSL);

    internal static AbilityTrigger AreThereThessiks(DSLFactory dsl) =>
        dsl.AmountIsGreaterThanZero(dsl.UnitsWithTrait(dsl.Enemies(dsl.Owner, dsl.AllAliveUnits()), UnitTrait.Thessik));

    protected override TargetsSelector Targets => DSL.Unique(DSL.SurroundingFriends(DSL.Owner, 1, unique: true) + DSL.Owner);
    protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), OwnerAttacksInMelee & TargetHas(UnitTrait.Thessik));
}

/// <summary>Gives extra movement while there are enemy thessiks.</summary>
public sealed class DestroyTheWitch_ExtraMoveEffect() : StaticStatModifierEffect(TriggeredAbilityType.DestroyTheWitch)
{
    protected override AbilityTrigger ActiveWhen => DestroyTheWitch_ExtraDamageEffect.AreThereThessiks(DSL);
}
