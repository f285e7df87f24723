namespace KalnBattle;

/// <summary>The owner's melee attacks ignore some armour, and lower the target's armour.</summary>
public sealed class KanOpenerEffect() : BonusEffect(TriggeredAbilityType.KanOpener)
{
    private AbilityTrigger Cuts => OwnerAttacksInMelee & !DSL.OwnerIsTarget;

    /// <summary>The bonus has no amount: it is only needed because ignored armour applies together with a damage bonus.</summary>
    protected override EffectBonus? AttackDamage => new EffectBonus { Trigger = Cuts };

    protected override IAmountFormula IgnoredArmor => Variable(Var.armorIgnored);
    protected override AbilityTrigger ReactsWhen => DSL.On(EventTriggerType.AttackDamageAttack) & Cuts;

    // Sets the reduction of armour instead of adding to it, so further attacks do not lower the armour more.
    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.AddOrUpdateStaticStatModifierEffect(
            DSL.Target, EffectType.KanOpener_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction)));
}
