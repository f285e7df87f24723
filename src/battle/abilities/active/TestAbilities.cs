/*
 * Provides small abilities for attacks, ability damage, summoning, killing and reviving. The
 * attacks derive from TestAttack, which turns the result of CreateAttack into the ability's
 * behaviour and supplies a damage of 10 and a physical profile. The others build their behaviour
 * directly, and the machine and summon abilities take values from variables or the configuration.
 * AutoReviveAbility reacts to a death event instead of being aimed at a target.
 */
namespace KalnBattle;

// Abilities with fixed numbers, for trying out the rules of combat.

/// <summary>Hits of 10 from next to the target.</summary>
public sealed class TestMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Hits of 10 from afar.</summary>
public sealed class TestRangedAttackDamageAbility() : TestAttack(TargetingOptions.DefaultAttackDamageOptions, AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Hits of 10 on whoever stands on a tile.</summary>
public sealed class TestTileAttack() : TestAttack(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit), AttackRangeType.Ranged)
{
    /// <summary>
    /// The target is a tile here, and the targeting rule demands an enemy unit on it, so there is
    /// somebody to hit.
    /// </summary>
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten);
}

/// <summary>Ability damage of 10 next to the caster.</summary>
public sealed class TestMeleeAbilityDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    /// <summary>
    /// The hit count is given as one, whereas the plain Strike calls above leave it to the
    /// inherited overload.
    /// </summary>
    protected override AbilityBehaviour CreateAttack() => StrikeWithAbility(DSL.Target, Ten, DSL.One);
}

/// <summary>Ability damage of 10 from afar.</summary>
public sealed class TestRangedAbilityDamageAbility() : TestAttack(TargetingOptions.DefaultAbilityDamageOptions, AttackRangeType.Ranged)
{
    protected override AbilityBehaviour CreateAttack() => StrikeWithAbility(DSL.Target, Ten, DSL.One);
}

/// <summary>Two attacks, even when the first one kills.</summary>
public sealed class TestDoubleMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    /// <summary>
    /// Two separate strikes are joined, so each is an attack of its own, unlike two hits inside one
    /// DSL.Attack.
    /// </summary>
    protected override AbilityBehaviour CreateAttack() => Strike(DSL.Target, Ten) + Strike(DSL.Target, Ten);
}

/// <summary>One attack with a hit of 10 and one of 5.</summary>
public sealed class TestDifferentHitsMeleeAttackDamageAbility() : TestAttack(TargetingOptions.BremMeleeAttackOptions, AttackRangeType.Melee)
{
    /// <summary>
    /// Both hits sit inside one DSL.Attack, so they form one attack with a nominal damage of 10 + 5
    /// = 15.
    /// </summary>
    protected override AbilityBehaviour CreateAttack() => DSL.Attack(Hit(10) + Hit(5));

    private AbilityBehaviour Hit(int damage) =>
        DSL.AttackDamage(DSL.Caster, DSL.Target, DSL.Direct(damage), DSL.Direct(DamageProfileType.Physical), DSL.One, AbilityType);
}

/// <summary>Hits the target, and then its friends next to it.</summary>
public sealed class TestTargetAndAdjacentAttack() : TestAttack(TargetingOptions.BremMeleeAttackOptions)
{
    /// <summary>
    /// Friends are seen from the target's side. With two of them next to it, three units take one
    /// hit of 10 each.
    /// </summary>
    protected override AbilityBehaviour CreateAttack() =>
        Strike(DSL.Target, Ten, DSL.One) & Strike(DSL.AdjacentFriends(DSL.Target, unique: true), Ten, DSL.One);
}

/// <summary>Brings a unit called "default".</summary>
public sealed class TestSummonAbility() : ADeprecatedActiveAbility(TargetingOptions.AnyTileTargetingOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The tile must be empty or hold a steppable unit. Stats come from the configuration, and the
    /// with expression changes just the override type.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.Spawn(
        DSL.Caster, DSL.EmptyOrHasSteppableUnit(DSL.Target), "default",
        SpawnUnitOptions.WithStatsFromConfig(Config, abilityState) with { OverrideType = UnitOverrideType.Summon });
}

/// <summary>Hits a machine, and may destroy it.</summary>
public sealed class TestDamageMachineAbility() : ADeprecatedActiveAbility(
    new(false, TargetingRange.WholeBoard, RangedBool.False, TargetingRule.TargetIsEnemy | TargetingRule.TargetIsMachine),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The count of earlier uses is ignored, so this check never ends the use of the ability.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AttackMachine(DSL.Caster, DSL.Target, Variable(Var.nrOfHits, abilityState), Variable(Var.chance, abilityState), AbilityType);
}

/// <summary>Kills without damage.</summary>
public sealed class TestDirectKillAbility() : ADeprecatedActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForDirectKill()));
}

/// <summary>Leaves nothing to bring back.</summary>
public sealed class TestDirectForceOverkillAbility()
    : ADeprecatedActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AtomicGroup(DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForClearTile()));
}

/// <param name="rangeType">As configured when it is left out.</param>
public abstract class TestAttack(TargetingOptions targetingOptions, AttackRangeType? rangeType = null)
    : ADeprecatedActiveAbility(targetingOptions, AbilityAttackType.DirectTargetAttack)
{
    protected IAmountFormula Ten => DSL.Direct(10);

    public override AttackRangeType GetAttackRangeType() => rangeType ?? base.GetAttackRangeType();
    protected abstract AbilityBehaviour CreateAttack();
    /// <summary>
    /// The ability state is dropped here, so CreateAttack cannot build on values that depend on it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => CreateAttack();

    /// <summary>
    /// The call has four arguments and thus goes to the inherited overload, not back to this
    /// method. A missing hit count is passed on as null.
    /// </summary>
    protected AbilityBehaviour Strike(ITargetsSelector targets, IAmountFormula damage, IAmountFormula? hits = null) =>
        Strike(targets, damage, hits, DamageProfileType.Physical);

    protected AbilityBehaviour StrikeWithAbility(ITargetsSelector targets, IAmountFormula damage, IAmountFormula hits) =>
        StrikeWithAbility(targets, damage, hits, DamageProfileType.Physical);
}

/// <summary>Its owner comes back from every death with full health.</summary>
public sealed class AutoReviveAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The trigger fires for the owner's own death, so a dead owner must not rule the ability out.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// Without OwnerIsTarget the ability would react to the deaths of other units too. Deaths by
    /// overkill count as well.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;

    /// <summary>
    /// The amount is the initial health, whatever the current value: an owner that started with 50
    /// comes back with 50.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Revive(
        DSL.Owner, DSL.Target, DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial, selectionType: UnitSelectionType.Any), HealType.Any, AbilityType);
}
