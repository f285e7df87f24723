namespace KalnBattle;

/// <summary>Cuts through armour in melee, and leaves it weaker.</summary>
public sealed class KanOpenerEffect() : BonusEffect(TriggeredAbilityType.KanOpener)
{
    private AbilityTrigger Cuts => OwnerAttacksInMelee & !DSL.OwnerIsTarget;

    /// <summary>Without an amount: it is there for the armour that is ignored.</summary>
    protected override EffectBonus? AttackDamage => new EffectBonus { Trigger = Cuts };

    protected override IAmountFormula IgnoredArmor => Variable(Var.armorIgnored);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & Cuts;

    // Once, however often it strikes.
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddOrUpdateStaticStatModifierEffect(
            DSL.Target, EffectType.KanOpener_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction)));
}
