using System.Runtime.CompilerServices;

namespace KalnBattle;

// Words for attacks and damage. Attack damage is a weapon's: it can be critical and be blocked. Ability damage is not. Each
// has two forms: the words that begin with "AttackWith" make an attack of it, the short ones only deal it.
public partial class DSLFactory
{
    // Attacks as a whole

    /// <summary>The caster attacks the target. The step says how.</summary>
    public AbilityBehaviour Attack(AbilityBehaviour behaviour, AttackBehaviourOptions options = default) => Attack(Caster, Target, behaviour, options);

    /// <summary>One attack on each target. In the step, <see cref="Caster"/> and <see cref="Target"/> are who attacks and who is attacked.</summary>
    public AbilityBehaviour Attack(ITargetsSelector caster, ITargetsSelector target, AbilityBehaviour behaviour, AttackBehaviourOptions options = default) =>
        new AttackBehaviour(caster, target, behaviour, options);

    /// <summary>Target by target: who is hit by both is attacked once, with both strikes.</summary>
    public AbilityBehaviour SortedAttackSeries(
        ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2) =>
        new SortedAttackSeriesBehaviour(caster, target1, attack1, target2, attack2);

    /// <summary>One after the other. The targets of each are selected when its turn comes.</summary>
    public AbilityBehaviour DynamicAttackSeries(
        ITargetsSelector caster, ITargetsSelector target1, IAbilityBehaviour attack1, ITargetsSelector target2, IAbilityBehaviour attack2,
        ITargetsSelector target3, IAbilityBehaviour attack3) =>
        new DynamicAttackSeriesBehaviour(caster, target1, attack1, target2, attack2, target3, attack3);

    public AbilityBehaviour StartAttack(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions options = default) =>
        new StartAttackBehaviour(caster, target, options);

    public AbilityBehaviour FinishAttack(ITargetsSelector caster, ITargetsSelector target, AttackBehaviourOptions options = default) =>
        new FinishAttackBehaviour(caster, target, options);

    // Attack damage. Without a profile and hits it strikes once.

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

    /// <summary>Shows that tiles are struck. Hurts nobody.</summary>
    public AbilityBehaviour AttackTiles(ITargetsSelector tileSelector) => new AttackTilesBehaviour(tileSelector);

    public AbilityBehaviour AttackMachine(
        ITargetsSelector caster, ITargetsSelector target, IAmountFormula hits, IAmountFormula destroyChance, AbilityOrEffect ability) =>
        Attack(caster, target, new MachineDamageBehaviour(caster, target, hits, destroyChance), new AttackBehaviourOptions { SourceAbility = ability });

    /// <summary>Strikes the hits that effects add to attacks.</summary>
    public AbilityBehaviour ExecuteAdditionalHitsWithDamageProfileType(
        ITargetsSelector caster, ITargetsSelector target, AbilityOrEffect source, IDamageProfileSelector damageProfileSelector,
        EffectType? onlyEffectType = null, bool excludeAdditionalHits = false) =>
        new ExecuteAdditionalHitsWithDamageProfileTypeBehavior(caster, target, source, damageProfileSelector, onlyEffectType, excludeAdditionalHits);

    /// <summary>Adds hits to those that the unit is striking now.</summary>
    public AbilityBehaviour AddBonusHitsToCurrentHitGroup(ITargetsSelector unit, IAmountFormula amount) =>
        new AddBonusHitsToCurrentHitGroupBehaviour(unit, amount);

    /// <summary>The others take the damage of the hit in the target's place.</summary>
    public AbilityBehaviour TransferDamage(
        ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) =>
        new TransferDamageBehaviour(caster, originalTarget, transferTarget, abilityOrEffect);

    /// <summary>The others are hit in the target's place.</summary>
    public AbilityBehaviour TransferHit(
        ITargetsSelector caster, ITargetsSelector originalTarget, ITargetsSelector transferTarget, AbilityOrEffect abilityOrEffect) =>
        new TransferHitBehaviour(caster, originalTarget, transferTarget, abilityOrEffect);

    /// <summary>The hit that is about to strike the target does not.</summary>
    public AbilityBehaviour DiscardHit(ITargetsSelector target) => new DiscardHitBehaviour(target);

    // Chains: from the given targets on to others, each drawn from those that the function finds for the targets so far.

    /// <param name="maxTargets">How many to draw.</param>
    public AbilityBehaviour ChainBehaviour(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, AbilityBehaviour behaviour,
        ChainBehaviourOptions? options = null) =>
        new ChainBehaviourBehaviour(this, maxTargets, preselectedTargets, jumpTargetSelector, behaviour, options);

    /// <param name="maxTargets">How many to draw.</param>
    /// <param name="extraBehaviour">Learns what each attack did.</param>
    public AbilityBehaviour ChainAbilityDamage(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, IAmountFormula dmgAmount,
        AbilityOrEffect abilityType, AbilityBehaviour? extraBehaviour = null, AbilityDamageBehaviourOptions damageOptions = default,
        ChainBehaviourOptions? chainOptions = null) =>
        new ChainAbilityDamageBehaviour(
            _state, this, maxTargets, dmgAmount, preselectedTargets, jumpTargetSelector, abilityType, extraBehaviour, null, damageOptions, chainOptions);

    /// <inheritdoc cref="ChainAbilityDamage(ITargetsSelector, Func{TargetsSelector, TargetsSelector}, IAmountFormula, IAmountFormula, AbilityOrEffect, AbilityBehaviour, AbilityDamageBehaviourOptions, ChainBehaviourOptions)"/>
    [OverloadResolutionPriority(1)] // where neither a damage type nor options are given
    public AbilityBehaviour ChainAbilityDamage(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, IAmountFormula dmgAmount,
        AbilityOrEffect abilityType, AbilityBehaviour? extraBehaviour = null, DamageType damageType = DamageType.Physical,
        ChainBehaviourOptions? chainOptions = null) =>
        new ChainAbilityDamageBehaviour(
            _state, this, maxTargets, dmgAmount, preselectedTargets, jumpTargetSelector, abilityType, damageType, extraBehaviour, null, chainOptions);

    /// <param name="maxTargets">How many to draw.</param>
    /// <param name="maxTargetsExtra">How many more, by the targets so far.</param>
    public AbilityBehaviour ChainAttackDamage(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, IAmountFormula maxTargets, IAmountFormula dmgAmount,
        DamageProfileType damageProfileType, IAmountFormula hits, ActiveAbilityType abilityType, Func<TargetsSelector, IAmountFormula>? maxTargetsExtra = null,
        AttackDamageBehaviourOptions damageOptions = default, ChainBehaviourOptions? chainOptions = null) =>
        new ChainAttackDamageBehaviour(
            _state, this, maxTargets, dmgAmount, preselectedTargets, jumpTargetSelector, damageProfileType, hits, abilityType, maxTargetsExtra, damageOptions,
            chainOptions);

    /// <summary>Attacks a target; the hits that are left when it dies go on to others.</summary>
    public AbilityBehaviour ChainLeftOverHitsAttackDamage(
        ITargetsSelector caster, ITargetsSelector firstTarget, IAmountFormula dmgAmount, IDamageProfileSelector damageProfileType, IAmountFormula hits,
        ActiveAbilityType abilityType, ITargetsSelector otherTargetSelector, IAmountFormula? extraHitsAfterTargetKilled = null) =>
        new ChainLeftOverHitsAttackDamageBehaviour(
            _state, caster, firstTarget, hits, dmgAmount, damageProfileType, abilityType, otherTargetSelector, extraHitsAfterTargetKilled);

    /// <param name="maxTargets">How many to draw.</param>
    /// <param name="extraBehaviour">Learns what was spawned at each target.</param>
    public AbilityBehaviour ChainSpawnBehaviour(
        ITargetsSelector preselectedTargets, Func<TargetsSelector, TargetsSelector> jumpTargetSelector, AbilityBehaviour spawnUnitBehaviour,
        IAmountFormula maxTargets, AbilityBehaviour? extraBehaviour = null, ChainBehaviourOptions? chainOptions = null) =>
        new ChainSpawnBehaviour(
            this, maxTargets, spawnUnitBehaviour, preselectedTargets, jumpTargetSelector, extraBehaviour, null, chainOptions);

    // Damage profiles

    public IDamageProfileSelector DamageProfileFromConfig(AbilityConfiguration config) =>
        new FromConfigDamageProfileSelector(config, AbilityConstantType.damageProfile);

    /// <summary>That of the weapon with which the caster would attack the target from where it stands.</summary>
    public IDamageProfileSelector NormalAttackDamageProfile(ITargetsSelector caster, ITargetsSelector target) =>
        new NormalAttackDamageProfileSelector(_state, _battleQuery, caster, target);

    public IDamageProfileSelector NormalMeleeAttackDamageProfile(ITargetsSelector caster) =>
        new NormalMeleeAttackDamageProfileSelector(_battleQuery, caster);

    /// <summary>That of the event.</summary>
    public IDamageProfileSelector CurrentAttackDamageProfile() => new CurrentAttackDamageProfileSelector();

    /// <summary>That of the unit's latest death.</summary>
    public IDamageProfileSelector KillingDamageProfile(ITargetsSelector unit) => new KillingDamageProfileSelector(unit);
}
