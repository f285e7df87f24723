/*
 * Builds melee and follow-up attacks out of DSL steps that are handed over in one call, so the
 * order within the expression matters. Effects may come before the strike, as the stun and the ice
 * do, or after it, as the damage reduction does. Damage comes from the level's configured values,
 * and some strikes add to it or vary the number of hits by distance.
 */
namespace KalnBattle;

// Attacks with a weapon of their own, and what goes with them.

/// <summary>A regular attack, after which the caster may move again.</summary>
public sealed class FireAndRepositionAbility() : AActiveAbility(TargetingOptions.BremNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The turn stays open, which the movement reset below needs to be of any use.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => DSL.False;

    /// <summary>
    /// The normal attack is told to skip its own end-of-turn flag, or it could close the turn
    /// despite EndsTurn. The effect is listed last, so the attack is made before the caster carries
    /// it.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true })
        + DSL.ResetMovement(DSL.Owner)
        + DSL.AddEffect(EffectType.FireAndReposition_ReduceDmg, AbilityStateReference, DSL.Caster, DSL.TurnsFromRounds(1)),
        entities);
}

/// <summary>Whom it kills it destroys.</summary>
public sealed class FlailSwingAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Gives the average, while the strike itself uses the range from minimum to maximum.
    /// </summary>
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.InformWeapon(GetDamageProfile(), isMelee: true) & Strike(DSL.Target, MinMaxDamage(abilityState), options: new() { ForceOverkill = true }),
        entities);
}

/// <summary>Stuns, and hits harder for every hero that has fallen.</summary>
public sealed class GrudgemaulAbility() : AActiveAbility(TargetingOptions.DefaultAttackDamageOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Each dead hero adds extraDmg once: at 4 a head, two of them raise the damage by 8.
        var grudge = DSL.Multiply(Variable(Var.extraDmg, abilityState), DSL.Count(GetDeadHeroes()));
        Execute(
            DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, DSL.Target, DSL.TurnsFromRounds(1))
            + Strike(DSL.Target, DSL.Sum(MinMaxDamage(abilityState), grudge)),
            entities);
    }

    private TargetsSelector GetDeadHeroes() => DSL.HeroUnits(DSL.AllDeadUnits(), UnitSelectionType.Any);
}

/// <summary>Freezes the ground around the target.</summary>
public sealed class GreatFrostAxeAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Without AllowDeadTarget a target that dies in between would stop the ability before the ice
    /// is laid.
    /// </summary>
    protected override TargetingOptions? GetTargetingOptionsForContinue() =>
        new TargetingOptions(TargetingOptions.BremMeleeAttackOptions, TargetingRule.AllowDeadTarget);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddEffect(EffectType.Ice, AbilityStateReference, DSL.Owner, DSL.AdjacentTiles(DSL.TargetTiles) + DSL.TargetTiles)
        & DSL.If(DSL.IsAlive(DSL.Target), Strike(DSL.Target, MinMaxDamage(abilityState))),
        entities);
}

/// <summary>Hits those next to the caster hardest, and those one tile farther away.</summary>
public sealed class GauntletsOfSarmaneAbility()
    : AActiveAbility(TargetingOptions.SelfCastIfEnemyInCustomRangeOptions(Reach), AbilityAttackType.Others)
{
    private const int Reach = 2;

    public TargetsSelector GetAllTargetsSelector() => GetAdjacentTargets() + GetOuterRing(GetAdjacentTargets());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Cached so that both strikes share one set. Otherwise an enemy killed by the first strike
        // could drop out of the set that the outer ring is reduced by.
        var adjacent = DSL.Cache(GetAdjacentTargets());
        // With 2 hits and 1 second hit, an adjacent enemy takes 2 + 1 = 3 hits and one in the
        // outer ring takes 1.
        ExecuteAtomic(
            Strike(adjacent, MinMaxDamage(abilityState), DSL.Direct(GetHits() + GetHits2()))
            & Strike(GetOuterRing(adjacent), MinMaxDamage(abilityState), DSL.Direct(GetHits2())),
            entities, GroupType.DamageChain);
    }

    private TargetsSelector GetAdjacentTargets() => DSL.Unique(DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true));
    /// <summary>
    /// The search covers everything up to two tiles away, so the adjacent ones must be subtracted
    /// to leave the ring.
    /// </summary>
    private TargetsSelector GetOuterRing(TargetsSelector adjacent) => DSL.SurroundingEnemies(DSL.Caster, Reach, unique: true) - adjacent;
}
