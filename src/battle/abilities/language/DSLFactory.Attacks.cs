using System.Runtime.CompilerServices;

namespace KalnBattle;

// Methods for attacks and damage. Attack damage comes from a weapon, and can be critical and be blocked; ability damage can't. Both have two forms: methods
// that begin with "AttackWith" start an attack of their own, the shorter ones only deal the damage.
public partial class DSLFactory
{
    // Attacks as a whole

    /// <summary>Makes the caster attack the target with the behaviour.</summary>
    public AbilityBehaviour Attack(AbilityBehaviour behaviour, AttackBehaviourOptions options = default) => Attack(Caster, Target, behaviour, options);

    /// <summary>Makes one attack on each target. In the behaviour, <see cref="Caster"/> and <see cref="Target"/> are attacker and target.</summary>
    public AbilityBehaviour Attack(ITargetsSelector caster, ITargetsSelector target, AbilityBehaviour behaviour, AttackBehaviourOptions options = default) =>
        new AttackBehaviour(caster, target, behaviour, options);

    /// <summary>Runs two attacks, target by target. A unit that is a target of both is attacked once, with both strikes.</summary>
    public AbilityBehaviour SortedAttackSeries(
        ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2) =>
        new SortedAttackSeriesBehaviour(caster, target1, attack1, target2, attack2);

    /// <summary>Runs attacks one after the other. The targets of each are selected when it begins.</summary>
    public AbilityBehaviour DynamicAttackSeries(
        ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2,
        ITargetsSelector target3, IAbilityBehaviour attack3) =>
        new DynamicAttackSeriesBehaviour(caster, target1, attack1, target2, attack2, target3, attack3);

    public AbilityBehaviour StartAttack(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions options = default) =>
        new StartAttackBehaviour(caster, target, options);

    public AbilityBehaviour FinishAttack(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions options = default) =>
        new FinishAttackBehaviour(caster, target, options);

    // Attack damage. Without a damage profile and a number of hits, the target is hit once.

    public AbilityBehaviour AttackWithAttackDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, IDamageProfileSelector damageProfile, IAmountFormula hits,
        AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null) =>
        Attack(
            caster, target, AttackDamage(Caster, Target, amount, damageProfile, hits, abilityOrEffect, options),
            new AttackBehaviourOptions { SourceAbility = abilityOrEffect });

    public AbilityBehaviour AttackWithAttackDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, IDamageProfileSelector damageProfile, int hits,
        AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null) =>
        AttackWithAttackDamage(caster, target, amount, damageProfile, Direct(hits), abilityOrEffect, options);

    public AbilityBehaviour AttackWithAttackDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, DamageProfileType? damageProfile, IAmountFormula hits,
        AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null) =>
        AttackWithAttackDamage(caster, target, amount, Direct(damageProfile), hits, abilityOrEffect, options);

    public AbilityBehaviour AttackWithAttackDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, DamageProfileType? damageProfile, int hits,
        AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null) =>
        AttackWithAttackDamage(caster, target, amount, Direct(damageProfile), Direct(hits), abilityOrEffect, options);

    public AbilityBehaviour AttackWithAttackDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityOrEffect,
        AttackDamageBehaviourOptions? options = null) =>
        AttackWithAttackDamage(caster, target, amount, DamageProfileType.None, One, abilityOrEffect, options);

    public AbilityBehaviour AttackDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, IDamageProfileSelector damageProfile, IAmountFormula hits,
        AbilityOrEffect abilityOrEffect, AttackDamageBehaviourOptions? options = null) =>
        new AttackDamageBehaviour(_state, caster, target, amount, damageProfile, hits, abilityOrEffect, options);

    /// <summary>Hits each unit once for each of its tiles in the area.</summary>
    public AbilityBehaviour AttackAreaDamage(ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect ability) =>
        AttackWithAttackDamage(caster, Units(target, unique: false), amount, ability) & AttackTiles(EmptyOrHasSteppableUnit(target));

    // Ability damage

    public AbilityBehaviour AttackWithAbilityDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityOrEffect,
        AbilityDamageBehaviourOptions options = default) =>
        Attack(
            caster, target, new AbilityDamageBehaviour(_state, Caster, Target, amount, abilityOrEffect, options),
            new AttackBehaviourOptions { SourceAbility = abilityOrEffect });

    public AbilityBehaviour AttackWithAbilityDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, IDamageProfileSelector damageProfile, IAmountFormula hits,
        AbilityOrEffect abilityOrEffect, AbilityDamageBehaviourOptions options = default) =>
        AttackWithAbilityDamage(caster, target, amount, abilityOrEffect, options with { DamageProfile = damageProfile, Hits = hits });

    public AbilityBehaviour AttackWithAbilityDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, DamageProfileType? damageProfile, int hits,
        AbilityOrEffect abilityOrEffect, AbilityDamageBehaviourOptions options = default) =>
        AttackWithAbilityDamage(caster, target, amount, Direct(damageProfile), Direct(hits), abilityOrEffect, options);

    public AbilityBehaviour AttackWithAbilityDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityOrEffect, DamageType damageType,
        AbilityDamageBehaviourOptions behaviourOptions = default) =>
        Attack(
            caster, target, new AbilityDamageBehaviour(_state, Caster, Target, amount, abilityOrEffect, damageType, behaviourOptions),
            new AttackBehaviourOptions { SourceAbility = abilityOrEffect });

    public AbilityBehaviour AbilityDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, IDamageProfileSelector damageProfile, IAmountFormula hits,
        AbilityOrEffect abilityOrEffect, bool isOutsideAttack = false) =>
        new AbilityDamageBehaviour(
            _state, caster, target, amount, abilityOrEffect, new() { IsOutsideAttack = isOutsideAttack, DamageProfile = damageProfile, Hits = hits });

    /// <summary>Hits each unit once for each of its tiles in the area.</summary>
    public AbilityBehaviour AbilityAreaDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, IDamageProfileSelector damageProfileType, AbilityOrEffect abilityType) =>
        AbilityAreaDamage(caster, target, amount, abilityType, new AbilityDamageBehaviourOptions { DamageProfile = damageProfileType });

    /// <inheritdoc cref="AbilityAreaDamage(ITargetsSelector, ITargetsSelector, IAmountFormula, IDamageProfileSelector, AbilityOrEffect)"/>
    public AbilityBehaviour AbilityAreaDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityType, AbilityDamageBehaviourOptions options) =>
        AttackWithAbilityDamage(caster, Units(target, unique: false), amount, abilityType, options) & AttackTiles(EmptyOrHasSteppableUnit(target));

    /// <inheritdoc cref="AbilityAreaDamage(ITargetsSelector, ITargetsSelector, IAmountFormula, IDamageProfileSelector, AbilityOrEffect)"/>
    public AbilityBehaviour AbilityAreaDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityType, DamageType damageType,
        AbilityDamageBehaviourOptions behaviourOptions = default) =>
        AttackWithAbilityDamage(caster, Units(target, unique: false), amount, abilityType, damageType, behaviourOptions) &
        AttackTiles(EmptyOrHasSteppableUnit(target));

    // Other damage, and changes to hits

    /// <inheritdoc cref="DirectDamageBehaviour"/>
    public AbilityBehaviour DirectDamage(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula amount, AbilityOrEffect abilityOrEffect,
        DirectBehaviourOptions options = default) =>
        new DirectDamageBehaviour(_state, caster, target, amount, abilityOrEffect, options);

    /// <summary>Displays hits on the tiles, without any damage.</summary>
    public AbilityBehaviour AttackTiles(ITargetsSelector tileSelector) => new AttackTilesBehaviour(tileSelector);

    public AbilityBehaviour AttackMachine(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula hits, IAmountFormula destroyChance, AbilityOrEffect ability) =>
        Attack(caster, target, new MachineDamageBehaviour(caster, target, hits, destroyChance), new AttackBehaviourOptions { SourceAbility = ability });

    /// <summary>Deals the hits that effects add to attacks.</summary>
    public AbilityBehaviour ExecuteAdditionalHitsWithDamageProfileType(
        ITargetsSelector caster, ITargetsSelector target, AbilityOrEffect source, IDamageProfileSelector damageProfileSelector,
        EffectType? onlyEffectType = null, bool excludeAdditionalHits = false) =>
        new ExecuteAdditionalHitsWithDamageProfileTypeBehavior(caster, target, source, damageProfileSelector, onlyEffectType, excludeAdditionalHits);

    /// <summary>Adds hits to the unit's current series of hits.</summary>
    public AbilityBehaviour AddBonusHitsToCurrentHitGroup(ITargetsSelector unit, IAmountFormula amount) =>
        new AddBonusHitsToCurrentHitGroupBehaviour(unit, amount);

    /// <summary>Makes other units take the damage of the hit in place of the target.</summary>
    public AbilityBehaviour TransferDamage(
        ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) =>
        new TransferDamageBehaviour(caster, originalTarget, transferTarget, abilityOrEffect);

    /// <summary>Makes other units take the hit in place of the target.</summary>
    public AbilityBehaviour TransferHit(
        ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) =>
        new TransferHitBehaviour(caster, originalTarget, transferTarget, abilityOrEffect);

    /// <summary>Makes the next hit on the target miss.</summary>
    public AbilityBehaviour DiscardHit(ITargetsSelector target) => new DiscardHitBehaviour(target);

    // Chains: they begin with the given targets and go on to random others, chosen from those that the function selects for the targets so far.

    /// <param name="maxTargets">The number of targets to choose besides the given ones.</param>
    public AbilityBehaviour ChainBehaviour(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, AbilityBehaviour behaviour,
        ChainBehaviourOptions? options = null) =>
        new ChainBehaviourBehaviour(this, maxTargets, preselectedTargets, jumpTargetSelector, behaviour, options);

    /// <param name="maxTargets">The number of targets to choose besides the given ones.</param>
    /// <param name="extraBehaviour">A further behaviour that gets the result of each attack.</param>
    public AbilityBehaviour ChainAbilityDamage(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, IAmountFormula dmgAmount,
        AbilityOrEffect abilityType, AbilityBehaviour? extraBehaviour = null, AbilityDamageBehaviourOptions damageOptions = default,
        ChainBehaviourOptions? chainOptions = null) =>
        new ChainAbilityDamageBehaviour(
            _state, this, maxTargets, dmgAmount, preselectedTargets, jumpTargetSelector, abilityType, extraBehaviour, null, damageOptions, chainOptions);

    /// <inheritdoc cref="ChainAbilityDamage(ITargetsSelector, Func{TargetsSelector, TargetsSelector}, IAmountFormula, IAmountFormula, AbilityOrEffect,
    /// AbilityBehaviour, AbilityDamageBehaviourOptions, ChainBehaviourOptions)"/>
    [OverloadResolutionPriority(1)] // where neither a damage type nor options are given
    public AbilityBehaviour ChainAbilityDamage(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, IAmountFormula dmgAmount,
        AbilityOrEffect abilityType, AbilityBehaviour? extraBehaviour = null, DamageType damageType = DamageType.Physical,
        ChainBehaviourOptions? chainOptions = null) =>
        new ChainAbilityDamageBehaviour(
            _state, this, maxTargets, dmgAmount, preselectedTargets, jumpTargetSelector, abilityType, damageType, extraBehaviour, null, chainOptions);

    /// <param name="maxTargets">The number of targets to choose besides the given ones.</param>
    /// <param name="maxTargetsExtra">An addition to the number of targets that depends on the targets so far.</param>
    public AbilityBehaviour ChainAttackDamage(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, IAmountFormula dmgAmount,
        DamageProfileType damageProfileType, IAmountFormula hits, ActiveAbilityType abilityType, Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null,
        AttackDamageBehaviourOptions damageOptions = default, ChainBehaviourOptions? chainOptions = null) =>
        new ChainAttackDamageBehaviour(
            _state, this, maxTargets, dmgAmount, preselectedTargets, jumpTargetSelector, damageProfileType, hits, abilityType, maxTargetsExtra, damageOptions,
            chainOptions);

    /// <summary>Attacks a target. Hits left over when it dies go to other targets.</summary>
    public AbilityBehaviour ChainLeftOverHitsAttackDamage(
        ITargetsSelector caster, ITargetsSelector firstTarget, IAmountFormula dmgAmount, IDamageProfileSelector damageProfileType, IAmountFormula hits,
        ActiveAbilityType abilityType, ITargetsSelector otherTargetSelector, IAmountFormula? extraHitsAfterTargetKilled = null) =>
        new ChainLeftOverHitsAttackDamageBehaviour(
            _state, caster, firstTarget, hits, dmgAmount, damageProfileType, abilityType, otherTargetSelector, extraHitsAfterTargetKilled);

    /// <param name="maxTargets">The number of targets to choose besides the given ones.</param>
    /// <param name="extraBehaviour">A further behaviour that gets the units spawned at each target.</param>
    public AbilityBehaviour ChainSpawnBehaviour(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, AbilityBehaviour spawnUnitBehaviour,
        IAmountFormula maxTargets, AbilityBehaviour? extraBehaviour = null, ChainBehaviourOptions? chainOptions = null) =>
        new ChainSpawnBehaviour(
            this, maxTargets, spawnUnitBehaviour, preselectedTargets, jumpTargetSelector, extraBehaviour, null, chainOptions);

    // Damage profiles

    public IDamageProfileSelector DamageProfileFromConfig(AbilityConfiguration config) =>
        new FromConfigDamageProfileSelector(config, AbilityConstantType.damageProfile);

    /// <summary>The profile of the weapon with which the caster would attack the target from its position.</summary>
    public IDamageProfileSelector NormalAttackDamageProfile(ITargetsSelector caster, ITargetsSelector target) =>
        new NormalAttackDamageProfileSelector(_state, _battleQuery, caster, target);

    public IDamageProfileSelector NormalMeleeAttackDamageProfile(ITargetsSelector caster) =>
        new NormalMeleeAttackDamageProfileSelector(_battleQuery, caster);

    /// <summary>The profile of the event.</summary>
    public IDamageProfileSelector CurrentAttackDamageProfile() => new CurrentAttackDamageProfileSelector();

    /// <summary>The profile that caused the unit's latest death.</summary>
    public IDamageProfileSelector KillingDamageProfile(ITargetsSelector unit) => new KillingDamageProfileSelector(unit);
}
