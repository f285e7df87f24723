namespace KalnBattle;

/// <summary>
/// An effect that is told by its bonuses. Each is built once, from conditions and amounts that look at the event at hand:
/// <code>
/// public sealed class AvalancheOfMuscleTargetEffect() : BonusEffect(TriggeredAbilityType.AvalancheOfMuscle)
/// {
///     protected override EffectBonus? AttackDamage => Plus(Variable(Var.extraDmg), when: OwnerAttacks &amp; IsCharging);
/// }
/// </code>
/// In them, the owner is the one whom the effect affects. A condition that does not name the owner holds once for each of those.
/// </summary>
public abstract class BonusEffect : BaseEffect
{
    protected BonusEffect(
        AbilityOrEffect? sourceAbility, UnitEffectType? unitEffectType = null, UnitAffinity? affinity = null, bool hasAutomaticActivation = true)
        : base(sourceAbility, unitEffectType, hasAutomaticActivation, affinity) { }

    protected BonusEffect(UnitTrait sourceTrait) : base(sourceTrait) { }

    /// <summary>On the attacker's side of the sum, whomever it favours.</summary>
    protected virtual EffectBonus? AttackDamage => null;

    /// <inheritdoc cref="AttackDamage"/>
    protected virtual CappedEffectBonus? CappedAttackDamage => null;

    /// <summary>On the side of the one who is attacked, whomever it favours.</summary>
    protected virtual EffectBonus? DefenceDamage => null;

    /// <inheritdoc cref="DefenceDamage"/>
    protected virtual CappedEffectBonus? CappedDefenceDamage => null;

    /// <summary>For heals and repairs.</summary>
    protected virtual EffectBonus? Healing => null;

    protected virtual EffectBonus? AttackHits => null;
    protected virtual EffectBonus? AttackCritChance => null;
    protected virtual EffectBonus? Piercing => null;

    /// <summary>Points of armour passed over, where the attack damage bonus counts.</summary>
    protected virtual IAmountFormula? IgnoredArmor => null;

    /// <summary>Hits with damage of their own.</summary>
    protected virtual EffectAdditionalHits? AddedHits => null;

    protected virtual EffectOverrideDamageProfileType? AttackProfile => null;

    // When a bonus counts

    protected AbilityTrigger OwnerAttacks => DSL.OwnerIsCaster;
    protected AbilityTrigger OwnerAttacksInMelee => DSL.OwnerIsCaster & DSL.IsMeleeAttack();
    protected AbilityTrigger OwnerAttacksFromAfar => DSL.OwnerIsCaster & DSL.IsRangedAttack();
    protected AbilityTrigger OwnerIsAttacked => DSL.OwnerIsTarget;
    protected AbilityTrigger IsCharging => DSL.IsCharging(DSL.Caster, DSL.Target);
    protected AbilityTrigger IsNormalAttack => DSL.IsNormalAttack();
    protected AbilityTrigger TargetHas(UnitTrait trait) => DSL.HasTrait(DSL.Target, trait);

    // How much it is, credited to the ability behind the effect. EffectBonus has the full forms.

    protected EffectBonus Plus(IAmountFormula amount, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForAddition(when, amount, by, SourceAbility);

    protected EffectBonus Minus(IAmountFormula amount, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForSubtraction(when, amount, by, SourceAbility);

    protected EffectBonus PercentMore(IAmountFormula percentage, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForPercentIncrease(when, percentage, by, SourceAbility);

    protected EffectBonus PercentLess(IAmountFormula percentage, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForPercentDecrease(when, percentage, by, SourceAbility);

    /// <summary>Takes hits away, but never the last one.</summary>
    protected EffectBonus FewerHits(IAmountFormula amount, AbilityTrigger when, ITargetsSelector? by = null) =>
        EffectBonus.ForAdditionWithMinimum(when, DSL.Negative(amount), DSL.One, by, SourceAbility);

    // Each is built when first asked for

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
