/*
 * Changes the inherited normal attack at different points: the targets, the damage and hits, an
 * added behaviour, or the whole execution. Where the execution is rewritten around a weapon, it
 * looks for the weapon first and stops without one. If the special case doesn't apply, it hands
 * over to ExecuteWithWeapon. Otherwise it announces the weapon, attacks and triggers the follow-up
 * abilities, in that order. SweepingAttack holds this path for two units, which supply the
 * conditions and the other targets. Overrides of PredictAttack repeat the conditions of the
 * execution, so both have to be changed together.
 */
namespace KalnBattle;

// Regular attacks of single units, where they differ from the others'.

/// <summary>In melee it strikes all enemies next to both, from afar those next to the target at the same distance.</summary>
public sealed class AncientFury_NormalAttackAbility() : Brem_NormalAttackAbility
{
    public TargetsSelector GetTargets() => GetTarget();

    protected override TargetsSelector GetTarget()
    {
        // This distance sets the outer circle of the ranged case below.
        var range = DSL.MinDistance(DSL.CasterTiles, DSL.TargetTiles);
        var nearestTile = DSL.First(DSL.SortByDistance(DSL.CasterTiles, DSL.Tiles(DSL.Target)), 1);
        var nextToTarget = DSL.AdjacentUnits(DSL.Target, unique: true);
        // From afar, a circle one tile smaller is cut out of the circle that reaches to the
        // target. At range 3, enemies up to 2 tiles away drop out and those at 3 remain, as far as
        // they are next to the target. In melee a unit has to touch both caster and target.
        return DSL.Target + DSL.ConditionalSelector(
            DSL.IsMeleeAttack(),
            DSL.AdjacentEnemies(DSL.Caster, unique: true) & nextToTarget,
            nextToTarget & (
                DSL.SurroundingEnemies(DSL.Caster, DSL.CasterTiles, range, unique: true) -
                DSL.SurroundingEnemies(DSL.Caster, nearestTile, DSL.Sum(range, DSL.MinusOne), unique: true)));
    }
}

/// <summary>Strikes the target's friends next to it, too.</summary>
public sealed class BlisteringAssault_NormalAttackAbility : Brem_NormalBossAttackAbility
{
    /// <summary>
    /// The neighbours are chosen as friends of the target, and a big one that touches it with
    /// several tiles counts once.
    /// </summary>
    protected override TargetsSelector GetTarget() => DSL.Target + DSL.AdjacentFriends(DSL.Target, unique: true);
}

/// <summary>With some of its weapons it strikes the target once more, and others near it.</summary>
public abstract class SweepingAttack(TriggeredAbilityType source) : Brem_NormalAttackAbility
{
    /// <summary>
    /// Asked by both execution and prediction, so the answer should depend on nothing but the
    /// weapon.
    /// </summary>
    protected abstract bool Sweeps(WeaponProfile weapon);

    /// <summary>Whether the target takes the additional strike.</summary>
    protected abstract AbilityTrigger StrikesTargetAgain { get; }

    /// <summary>
    /// The selector serves twice, for the strikes and then for AfterStrikes.
    /// </summary>
    protected abstract TargetsSelector GetAdditionalTargets(WeaponProfile weapon);

    /// <summary>What happens to the others when all have been struck.</summary>
    protected virtual AbilityBehaviour AfterStrikes(TargetsSelector additionalTargets) => DSL.Nothing();

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Without a weapon nothing happens, and the follow-up abilities aren't triggered either.
        if (FindAttackWeapon(entities) is not { } weapon) return;
        if (!Sweeps(weapon))
        {
            ExecuteWithWeapon(abilityState, entities, weapon);
            return;
        }
        var others = GetAdditionalTargets(weapon);
        ExecuteInformWeapon(weapon, entities, useSpecial: false);
        ExecuteNormalAttack(abilityState, entities, weapon);
        // Strikes just the others, in one atomic group. The target's additional strike comes from
        // GetCustomNormalAttackBehaviour.
        ExecuteAtomic(
            DSL.Foreach(others, unit => DSL.Attack(DSL.Caster, unit, AdditionalStrike(abilityState, unit), new() { SourceAbility = AbilityType })),
            entities, GroupType.Ability_AtomicGroup);
        // Stands outside the group above, so it begins when the strikes are done.
        Execute(AfterStrikes(others), entities);
        ExecuteTriggerAbilities(entities, weapon);
    }

    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) =>
        DSL.If(StrikesTargetAgain, AdditionalStrike(abilityState, DSL.Target));

    /// <summary>
    /// Damage, profile and hits come from this ability's configuration and not from the weapon. The
    /// damage is booked under source, which sets it apart from the normal attack.
    /// </summary>
    private AbilityBehaviour AdditionalStrike(AbilityState abilityState, ITargetsSelector target) =>
        DSL.AttackDamage(DSL.Caster, target, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()), source);

    /// <summary>
    /// Predicts what the chosen target takes. The additional strikes on others are not part of the
    /// result.
    /// </summary>
    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        var attack = base.PredictAttack(entities, abilityState, bypassArmor);
        // The same two conditions as in ExecuteBehaviour: with no weapon, or one that doesn't
        // sweep, the inherited prediction is complete.
        if (FindAttackWeapon(entities) is not { } weapon || !Sweeps(weapon)) return attack;
        var prediction = BattleQuery.GetMultiHitAttackPrediction(
            entities.Caster, entities.Target, entities.CasterPosition, AbilityType, MinMaxDamage(abilityState, isPrediction: true).Calculate(entities),
            GetDamageProfile(), BattleQuery.GetAttackHits(entities.Caster, entities.Target, AbilityType, GetHits()));
        // The result joins the additional strike and the weapon's attack, as the target takes
        // both.
        prediction.Add(attack);
        return prediction;
    }
}

/// <summary>From afar it also hits enemies next to the target, and pins them down.</summary>
public sealed class Shotsquall_NormalAttackAbility() : SweepingAttack(TriggeredAbilityType.Shotsquall)
{
    protected override bool Sweeps(WeaponProfile weapon) => weapon.IsRanged;
    /// <summary>
    /// Goes by the position, whereas Sweeps goes by the weapon. The target's second strike needs
    /// both.
    /// </summary>
    protected override AbilityTrigger StrikesTargetAgain => DSL.IsRangedPosition();
    /// <summary>
    /// A weapon without a range counts as range 0.
    /// </summary>
    protected override TargetsSelector GetAdditionalTargets(WeaponProfile weapon) => ShotsquallAbility.GetAdditionalTargets(DSL, DSL.Direct(weapon.Range ?? 0));

    /// <summary>
    /// Pins the others but not the target, which isn't in this selection.
    /// </summary>
    protected override AbilityBehaviour AfterStrikes(TargetsSelector additionalTargets) =>
        DSL.AddEffect(EffectType.Pinned, AbilityStateReference, additionalTargets);
}

/// <summary>In melee it also hits enemies next to both.</summary>
public sealed class RighteousRepugnance_NormalAttackAbility() : SweepingAttack(TriggeredAbilityType.RighteousRepugnance)
{
    protected override bool Sweeps(WeaponProfile weapon) => weapon.IsMelee;
    protected override AbilityTrigger StrikesTargetAgain => DSL.IsMeleePosition();
    /// <summary>
    /// The selection is shared with RighteousRepugnanceAbility, so a change there changes this
    /// attack too.
    /// </summary>
    protected override TargetsSelector GetAdditionalTargets(WeaponProfile weapon) => RighteousRepugnanceAbility.GetAdditionalTargets(DSL);
}

/// <summary>In melee a shock passes on to one enemy next to the target.</summary>
public sealed class ElectroShock_NormalAttackAbility : Brem_NormalAttackAbility
{
    /// <summary>
    /// Neighbours of the target that are enemies of the caster and can take damage. The random pick
    /// below draws from these.
    /// </summary>
    public TargetsSelector PossibleTargets() => DSL.Damageable(DSL.Enemies(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true)));

    /// <summary>
    /// A percentage of the owner's attack: with dmgPct at 50 and an attack of 40, the shock deals
    /// 20.
    /// </summary>
    public IAmountFormula GetAttackDamage() =>
        DSL.PercentageOf(DSL.StatAmount(DSL.Owner, StatType.Attack, selectionType: UnitSelectionType.Any), Constant(Const.dmgPct));

    /// <summary>
    /// With no possible target the pick is empty and the shock hits nobody.
    /// </summary>
    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) => DSL.If(
        DSL.IsMeleeAttack(),
        DSL.AttackWithAttackDamage(
            DSL.Caster, DSL.PickRandomly(PossibleTargets(), 1), GetAttackDamage(), GetDamageProfile(), GetHits(), TriggeredAbilityType.ElectroShock));
}

/// <summary>Charging, it feeds on the target and pins it down before it attacks.</summary>
public sealed class FeederTendrils_NormalAttackAbility : Brem_NormalAttackAbility
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (FindAttackWeapon(entities) is not { } weapon) return;
        // Both are needed for the special case, a melee weapon and a charge. The charge is checked
        // here directly, before anything is executed.
        if (!weapon.IsMelee || !DSL.IsCharging(DSL.Owner, DSL.Target).ShouldTrigger(entities, EventTriggerType.Custom))
        {
            ExecuteWithWeapon(abilityState, entities, weapon);
            return;
        }
        ExecuteInformWeapon(weapon, entities, useSpecial: true);
        // Comes before the attack, so the heal and the pin don't depend on whether the target
        // survives it.
        ExecuteAtomic(
            DSL.Heal(DSL.Owner, DSL.Owner, DSL.ConfigVar(Var.hpToHeal, abilityState, Config)) +
            DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Target),
            entities, GroupType.Ability_AtomicGroup);
        ExecuteNormalAttack(abilityState, entities, weapon);
        ExecuteTriggerAbilities(entities, weapon);
    }
}

/// <summary>Destroys itself. What its death does is the attack.</summary>
public sealed class FloatingDeath_NormalAttackAbility() : ABrem_NormalAttackAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.IfRangedCaster, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Looks for no weapon, so the unit can do this without one. It is named as its own killer.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(DSL.Kill(DSL.Owner, DSL.Owner), entities);
}

/// <summary>Hits as hard as configured when it joins the attack of another unit.</summary>
public sealed class OptimizedGait_NormalAttackAbility : Brem_NormalAttackAbility
{
    /// <summary>
    /// Damage and hits both switch on this condition, so they change together.
    /// </summary>
    private AbilityTrigger JoinsAttack => DSL.TriggeringAbilityIs(TriggeredAbilityType.OptimizedGait);

    /// <summary>
    /// Switched off in both cases, whether the unit joins an attack or makes its own.
    /// </summary>
    protected override bool UseDamageSpread() => false;

    public override IAmountFormula AttackAmount(AbilityState abilityState) =>
        DSL.ConditionalAmount(JoinsAttack, MinMaxDamage(abilityState), base.AttackAmount(abilityState));

    /// <summary>
    /// Joining, the configured number of hits replaces the one that the weapon would give.
    /// </summary>
    protected override IAmountFormula AttackHits(AbilityState abilityState, WeaponProfile attackWeapon) =>
        DSL.ConditionalAmount(JoinsAttack, DSL.Direct(GetHits()), base.AttackHits(abilityState, attackWeapon));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (FindAttackWeapon(entities) is not { } weapon) return;
        // The effect counts even while it is inactive, and it decides whether the weapon's special
        // form is used.
        ExecuteWithWeapon(abilityState, entities, weapon, useSpecial: entities.Caster.HasEffect(State, EffectType.CordClaw_AdditionHits, onlyActive: false));
    }
}

/// <summary>In melee it first takes a part of the target's health from all enemies next to both, and in the end stuns them.</summary>
public sealed class ProperKilly_NormalAttackAbility : Brem_NormalAttackAbility
{
    /// <summary>
    /// Adds the enemies that touch both the caster and the initial target. An enemy next to just
    /// one of them is left out.
    /// </summary>
    public ITargetsSelector GetAttackTargets(TargetsSelector initialTarget) =>
        initialTarget + (DSL.AdjacentEnemies(DSL.Caster, unique: true) & DSL.AdjacentUnits(initialTarget, unique: true));

    /// <summary>
    /// Measured by the main target's maximum health for all who are struck. With dmgPct at 10 and a
    /// maximum of 800 the amount is 80, even against a neighbour with a maximum of 200.
    /// </summary>
    private IAmountFormula GetFirstAttackDamage() => DSL.PercentageOf(DSL.StatAmount(DSL.Target, StatType.Health, StatPart.Maximum), Constant(Const.dmgPct));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (FindAttackWeapon(entities) is not { } weapon) return;
        // A ranged weapon gets the plain attack, without the first strike and the stun.
        if (weapon.IsRanged)
        {
            ExecuteWithWeapon(abilityState, entities, weapon);
            return;
        }
        ExecuteInformWeapon(weapon, entities, useSpecial: false);
        ExecuteAtomic(CreateSpecialAttack(abilityState, entities, weapon), entities, GroupType.Ability_AtomicGroup);
        ExecuteTriggerAbilities(entities, weapon);
    }

    private AbilityBehaviour CreateSpecialAttack(AbilityState abilityState, AbilityEntities entities, WeaponProfile weapon)
    {
        var targets = GetAttackTargets(DSL.Target);
        var hits = DSL.Direct(GetHits());
        // Critical hits and hit modifiers are shut out, so neither changes the configured share or
        // the number of hits.
        var firstStrike = DSL.AttackWithAttackDamage(
            DSL.Owner, targets, GetFirstAttackDamage(), GetDamageProfileOrDefault(DamageProfileType.Power), hits, TriggeredAbilityType.ProperKilly,
            new() { PreventCrit = true, PreventHitModifiers = true });
        // The share of health is taken first, the weapon's attack follows on the same targets, and
        // the stun ends it. With 0 configured hits the stun is left out.
        return DSL.Group(firstStrike, DSL.Target, GroupType.ProperKilly_Attack1) &
            DSL.Group(GetAttackDamageBehaviour(abilityState, entities, weapon, targets), DSL.Target, GroupType.ProperKilly_Attack2) &
            DSL.If(hits, DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, targets, DSL.TurnsFromRounds(1)));
    }

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        // Computed before the loop below changes HitIndex in entities.
        var attack = base.PredictAttack(entities, abilityState, bypassArmor);
        if (FindAttackWeapon(entities) is not { } weapon || weapon.IsRanged) return attack;
        // The first hit has nothing before it, so it gets null, and the loop starts at 1. With 3
        // hits it runs for the indexes 1 and 2.
        var prediction = PredictFirstStrike(entities, null);
        for (int hit = 1; hit < GetHits(); hit++)
        {
            entities.HitIndex = hit;
            // Passes on the damage gathered so far, so that a later hit is predicted with the
            // earlier ones taken into account.
            prediction.Add(PredictFirstStrike(entities, prediction.DefaultBlockScenario.Damage));
        }
        prediction.Add(attack);
        return prediction;
    }

    /// <summary>
    /// Predicts a single hit, hence the fixed count of 1. The caller does the counting. The current
    /// health of the target goes in unchanged, and earlier damage comes in through previousHits.
    /// </summary>
    private DamagePredictionResult PredictFirstStrike(AbilityEntities entities, DamagePredictionDamage? previousHits) => BattleQuery.GetAttackPrediction(
        entities, () => GetFirstAttackDamage().Calculate(entities), static () => 1, bypassArmor: false,
        BattleQuery.GetDamageProfile(GetDamageProfileOrDefault(DamageProfileType.Power))?.Value, entities.Target.GetStat(StatType.Health, StatPart.Current),
        previousHitsPrediction: previousHits);
}

/// <summary>Is never forced to fight hand to hand.</summary>
public sealed class TovrenHalsk_NormalAttackAbility() : ABrem_NormalAttackAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.DirectTargetAttack);

/// <summary>Fires a pistol after every attack, even one that found no weapon.</summary>
public sealed class TemplarInitiateNormalAttackAbility : Brem_NormalAttackAbility
{
    /// <summary>
    /// The inherited attack is wrapped in a function, so it runs when its group's turn comes and
    /// not while the behaviour is being built. If it returns early for want of a weapon, it ends
    /// just its own group, and the pistol still follows.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.Group(() => base.ExecuteBehaviour(abilityState, entities), DSL.None(), GroupType.Ability_Attack) &
        DSL.Group(
            DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.HeavyCoilPistol, DSL.Caster, DSL.Caster, DSL.Target), DSL.None(), GroupType.Ability_Attack),
        entities, GroupType.TemplarInitiateNormalAttack_AtomicGroup);
}

/// <summary>From afar it also hits a unit behind the target.</summary>
public sealed class Phantyx_NormalAttackAbility : Brem_NormalAttackAbility
{
    /// <summary>
    /// Added to the inherited attack and not put in its place. In melee the condition fails and
    /// nothing is added.
    /// </summary>
    protected override AbilityBehaviour GetCustomNormalAttackBehaviour(AbilityState abilityState) =>
        DSL.If(DSL.IsRangedAttack(), Strike(PhantyxAbility.GetUnitBehindTarget(DSL, useRandomness: true), MinMaxDamage(abilityState)));
}
