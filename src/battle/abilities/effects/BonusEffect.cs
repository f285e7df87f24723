namespace KalnBattle;

/// <summary>
/// An effect that consists of bonuses. Each bonus is built once, from conditions and amounts that read the current event:
/// <code>
/// public sealed class AvalancheOfMuscleTargetEffect() : BonusEffect(TriggeredAbilityType.AvalancheOfMuscle)
/// {
///     protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), when: OwnerAttacks &amp; IsCharging);
/// }
/// </code>
/// The owner in them is the target of the effect. A condition that does not mention the owner is met once for each target.
/// </summary>
public abstract class BonusEffect : BaseEffect
{
    protected BonusEffect(
        AbilityOrEffect? sourceAbility, UnitEffectType? unitEffectType = null, UnitAffinity? affinity = null, bool hasAutomaticActivation = true)
        : base(sourceAbility, unitEffectType, hasAutomaticActivation, affinity) { }

    protected BonusEffect(UnitTrait sourceTrait) : base(sourceTrait) { }

    /// <summary>The bonus to damage that is added on the attacker's side. It may help either side.</summary>
    protected virtual EffectBonus? AttackDamage => null;

    /// <inheritdoc cref="AttackDamage"/>
    protected virtual CappedEffectBonus? CappedAttackDamage => null;

    /// <summary>The bonus to damage that is added on the defender's side. It may help either side.</summary>
    protected virtual EffectBonus? DefenceDamage => null;

    /// <inheritdoc cref="DefenceDamage"/>
    protected virtual CappedEffectBonus? CappedDefenceDamage => null;

    /// <summary>The bonus to healing and repairs.</summary>
    protected virtual EffectBonus? Healing => null;

    protected virtual EffectBonus? AttackHits => null;
    protected virtual EffectBonus? AttackCritChance => null;
    protected virtual EffectBonus? Piercing => null;

    /// <summary>The points of armour that the attack ignores, when the attack damage bonus applies.</summary>
    protected virtual IAmountFormula? IgnoredArmor => null;

    /// <summary>Additional hits with their own damage.</summary>
    protected virtual EffectAdditionalHits? AddedHits => null;

    protected virtual EffectOverrideDamageProfileType? AttackProfile => null;

    // Conditions for bonuses

    protected AbilityTrigger OwnerAttacks => DSL.OwnerIsCaster;
    protected AbilityTrigger OwnerAttacksInMelee => DSL.OwnerIsCaster & DSL.IsMeleeAttack();
    protected AbilityTrigger OwnerAttacksFromAfar => DSL.OwnerIsCaster & DSL.IsRangedAttack();
    protected AbilityTrigger OwnerIsAttacked => DSL.OwnerIsTarget;
    protected AbilityTrigger IsCharging => DSL.IsCharging(DSL.Caster, DSL.Target);
    protected AbilityTrigger IsNormalAttack => DSL.IsNormalAttack();
    protected AbilityTrigger TargetHas(UnitTrait trait) => DSL.HasTrait(DSL.Target, trait);

    // Bonuses with the effect's ability as their source. EffectBonus has further forms.

    protected EffectBonus Plus(IAmountFormula amount, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForAddition(when, amount, by, SourceAbility);

    protected EffectBonus Minus(IAmountFormula amount, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForSubtraction(when, amount, by, SourceAbility);

    protected EffectBonus PercentMore(IAmountFormula percentage, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForPercentIncrease(when, percentage, by, SourceAbility);

    protected EffectBonus PercentLess(IAmountFormula percentage, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForPercentDecrease(when, percentage, by, SourceAbility);

    /// <summary>Lowers the number of hits, but at least one remains.</summary>
    protected EffectBonus FewerHits(IAmountFormula amount, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForAdditionWithMinimum(when, DSL.Negative(amount), DSL.One, by, SourceAbility);

    // The bonuses, built when the first of them is needed

    private bool _isBuilt;
    private EffectBonus? _attackDamage, _defenceDamage, _healing, _attackHits, _attackCritChance, _piercing;
    private CappedEffectBonus? _cappedAttackDamage, _cappedDefenceDamage;
    private IAmountFormula? _ignoredArmor;
    private EffectAdditionalHits? _addedHits;
    private EffectOverrideDamageProfileType? _attackProfile;

    private BonusEffect Built()
    {
        if (_isBuilt) return this;
        (_attackDamage, _defenceDamage, _healing) = (AttackDamage, DefenceDamage, Healing);
        (_attackHits, _attackCritChance, _piercing) = (AttackHits, AttackCritChance, Piercing);
        (_cappedAttackDamage, _cappedDefenceDamage, _ignoredArmor) = (CappedAttackDamage, CappedDefenceDamage, IgnoredArmor);
        (_addedHits, _attackProfile, _isBuilt) = (AddedHits, AttackProfile, true);
        return this;
    }

    [Reads(nameof(AttackDamage))]
    protected override EffectBonus? CreateEffectDamageBonusForAttack(AbilityState abilityState, IEntity effect) => Built()._attackDamage;

    [Reads(nameof(CappedAttackDamage))]
    protected override CappedEffectBonus? CreateEffectCappedDamageBonusForAttack(AbilityState abilityState, IEntity effect) => Built()._cappedAttackDamage;

    [Reads(nameof(DefenceDamage))]
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => Built()._defenceDamage;

    [Reads(nameof(CappedDefenceDamage))]
    protected override CappedEffectBonus? CreateEffectCappedDamageMalusForDefense(AbilityState abilityState, IEntity effect) => Built()._cappedDefenceDamage;

    [Reads(nameof(Healing))]
    protected override EffectBonus? CreateEffectHealBonus(AbilityState abilityState) => Built()._healing;

    [Reads(nameof(AttackHits))]
    protected override EffectBonus? CreateEffectHitsBonusForAttack(AbilityState abilityState, IEntity effect) => Built()._attackHits;

    [Reads(nameof(AttackCritChance))]
    protected override EffectBonus? CreateCritChanceBonus(AbilityState abilityState, IEntity effect) => Built()._attackCritChance;

    [Reads(nameof(Piercing))]
    protected override EffectBonus? PiercingBonusForAttack(AbilityState abilityState, IEntity effect) => Built()._piercing;

    [Reads(nameof(AddedHits))]
    protected override EffectAdditionalHits? CreateAdditionalHits(AbilityState abilityState, IEntity effect) => Built()._addedHits;

    [Reads(nameof(AttackProfile))]
    protected override EffectOverrideDamageProfileType? CreateOverrideDamageProfile(AbilityState abilityState, IEntity effect) => Built()._attackProfile;

    protected override IAmountFormula? IgnoreArmorForAttack(AbilityState abilityState, IEntity effect) => Built()._ignoredArmor;
}
