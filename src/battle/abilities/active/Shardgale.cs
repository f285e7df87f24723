/*
 * Two attacks that spread beyond their main target in different ways. The first strikes the target
 * and randomly picked tiles around it in one atomic group, with separate hit counts. The second
 * passes hits that the target no longer needs down a sorted list of other enemies.
 */
namespace KalnBattle;

/// <summary>Also hits tiles around the target, even empty ones.</summary>
public sealed class ShardgaleAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.AllowObscuredTarget), AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);
    public int GetHitsMain() => GetHits();
    public int GetHitsAdjacent() => GetHits2();
    public int GetNumSecondaryTargets() => Config.GetNumberConstant(Const.nrOfTargets);

    public TargetsSelector GetPossibleSecondaryTargets()
    {
        var around = DSL.AdjacentTiles(DSL.Target);
        // Only tiles held by friends of the caster are removed, so empty ones can still be picked.
        // With 5 tiles around the target and friends on 2 of them, 3 remain.
        return around - DSL.Tiles(DSL.Friends(DSL.Caster, DSL.Units(around, unique: true)));
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = GetDamage(abilityState, isPrediction: false);
        var others = DSL.PickRandomly(GetPossibleSecondaryTargets(), GetNumSecondaryTargets(), includeTaunt: true);
        ExecuteAtomic(
            Strike(DSL.Target, damage, DSL.Direct(GetHitsMain())) & Strike(others, damage, DSL.Direct(GetHitsAdjacent())), entities,
            GroupType.Ability_AtomicGroup);
    }
}

/// <summary>Hits left over when the target dies go to other enemies near the caster, the weakest first.</summary>
public sealed class ShardgaleGrenadeLauncherAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.AllowObscuredTarget), AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// ActiveTarget stands for the unit being sorted, so an enemy with 3 health comes before one
    /// with 7. The main target is left out because the chain receives it separately.
    /// </summary>
    public TargetsSelector GetOtherTargets() => DSL.SortByFormula(
        DSL.Damageable(DSL.SurroundingEnemies(DSL.Owner, Constant(Const.range), unique: true) - DSL.Target),
        DSL.StatAmount(DSL.ActiveTarget, StatType.Health), ascending: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The damage is drawn once and then shared by the sorting and the chain. Separate draws
        // could sort the enemies by one number and hit them with another.
        var (damage, profile, hits) = (DSL.DrawnOnce(MinMaxDamage(abilityState), entities), DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()));
        var others = DSL.SortTargetsByDamagePredictionSelector(DSL.Owner, GetOtherTargets(), DSL.Direct(AbilityType), damage, hits, profile);
        Execute(DSL.ChainLeftOverHitsAttackDamage(DSL.Owner, DSL.Target, damage, profile, hits, AbilityType, others), entities);
    }
}
