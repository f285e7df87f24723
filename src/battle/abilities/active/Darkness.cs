/*
 * Three abilities that put the Darkness effect on tiles, two of which also spawn units.
 * CallToDarknessAbility and DarkDragonAbility run several Execute calls one after another, because
 * each step depends on the board that the one before has left. HornOfDespairAbility leaves units
 * in place: it changes attack values in its range first and darkens some random tiles of the same
 * range last.
 */
namespace KalnBattle;

// Abilities that spread darkness over the ground.

/// <summary>Enemies who stand in darkness anywhere are hurt, and something comes out of every dark place that is free.</summary>
public sealed class CallToDarknessAbility() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    private static readonly EffectType[] _darkness = [EffectType.Darkness];

    public IAmountFormula Damage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The order counts. Tiles darkened by AddDarkness already matter for the two steps after
        // it, so a target that survives this hit is hurt again in its own fresh darkness.
        Execute(Hit(DSL.Target, MinMaxDamage(abilityState)), entities);
        AddDarkness(entities);
        AttackEnemiesInDarkness(abilityState, entities);
        SpawnSummonsInFreeDarknessTiles(abilityState, entities);
    }

    private void AddDarkness(AbilityEntities entities)
    {
        Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.TargetTiles), entities);
        // Spreads to one random neighbouring tile that is empty or holds a steppable unit. If
        // there is none, the selection yields null and only the target's tiles turn dark.
        if (DSL.PickRandomly(DSL.EmptyOrHasSteppableUnit(DSL.AdjacentTiles(DSL.TargetTiles)), 1).SelectFirst(entities) is { } tile)
            Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Get(tile)), entities);
    }

    private void AttackEnemiesInDarkness(AbilityState abilityState, AbilityEntities entities)
    {
        var enemies = DSL.Enemies(DSL.Caster, DSL.AllAliveUnits());
        // Unique keeps a unit that covers several dark tiles from being hit once for each of them.
        Execute(
            HitWithAbility(
                DSL.Unique(DSL.EntitiesOnTilesWithEffect(enemies, EffectType.Darkness)), Variable(Var.extraDmg, abilityState), DamageType.Magical),
            entities);
    }

    private void SpawnSummonsInFreeDarknessTiles(AbilityState abilityState, AbilityEntities entities)
    {
        // Deaths from the damage above are settled in a call of their own, before free tiles are
        // looked for, so that the places of killed enemies can count as free.
        Execute(DSL.KillDeadUnits(DSL.Caster, DSL.Enemies(DSL.Caster, DSL.AllAliveUnits(), onlyAlive: false)), entities);
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.EntitiesWithEffects(DSL.EmptyOrHasSteppableUnit(DSL.AllTiles()), _darkness),
                Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. AttackAndHealth(abilityState)] }),
            entities);
    }
}

/// <summary>Strikes the longest line of enemies that begins at the target. Whom it kills something else replaces.</summary>
public sealed class DarkDragonAbility() : AActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.Others)
{
    /// <summary>Of lines of the same length the one found first.</summary>
    public List<IEntity> FindLongestChainOfEnemies(IEntity caster, IEntity target)
    {
        // Begins with the target alone, so the result has at least one tile even if no neighbour
        // holds an enemy. Lines of 2, 3 and 3 tiles give the first of the two long ones.
        List<IEntity> longest = [target];
        foreach (var tile in DSL.SurroundingTiles(DSL.Get(target), includeCenter: false).Select())
            if (GetTargetChain(caster, target, tile) is var chain && chain.Count > longest.Count)
                longest = chain;
        return longest;
    }

    /// <summary>The target, and the tiles behind it in that direction as long as enemies are on them.</summary>
    public List<IEntity> GetTargetChain(IEntity caster, IEntity target, IEntity directionTile)
    {
        // The target goes in untested; only the tiles after it must hold a living, targetable unit
        // that is no friend of the caster. The line is a list of tiles, so a unit that covers two
        // of them counts twice.
        List<IEntity> chain = [target];
        var step = BattleQuery.GetVector(target, directionTile);
        // Without a direction the next tile is the same again.
        while (BattleQuery.GetTileInDirection(chain[^1], step) is { } next && !next.Equals(chain[^1].GetMainTile(State)) && next.GetUnit(State) is { } unit &&
            unit.MatchesUnitSelectionType(UnitSelectionType.OnlyAliveAndTargetable, State) && !unit.IsFriend(caster, State))
            chain.Add(next);
        return chain;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The line is fixed before the first attack, so kills and spawns along the way neither
        // shorten nor extend it.
        var chain = FindLongestChainOfEnemies(entities.Caster, entities.Target);
        for (int i = 0; i < chain.Count; i++)
        {
            var (tile, isFirst) = (chain[i], i == 0);
            // The lambda captures tile and isFirst, which are new in each pass, and not i, which
            // the loop goes on changing.
            Execute(DSL.Group(() => AttackTile(tile, isFirst, abilityState, entities), DSL.Get(tile), GroupType.DarkDragon), entities);
        }
    }

    private void AttackTile(IEntity chainTile, bool isFirst, AbilityState abilityState, AbilityEntities entities)
    {
        // Read before the attack, because the check for a kill further down needs the unit that
        // stood here at the start.
        var unit = chainTile.GetUnit(State);
        Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Get(chainTile)), entities);
        if (unit != null)
        {
            var damage = isFirst ? MinMaxDamage(abilityState) : MinMaxAdjacentDamage(abilityState);
            // Doubles whichever damage was chosen, so it holds for the first tile as well as for
            // the others.
            if (unit.HasAffinity(UnitAffinity.White)) damage = DSL.Double(damage);
            Execute(HitWithAbility(DSL.Get(unit), damage, DamageType.Physical) & DSL.KillDeadUnits(DSL.Caster, DSL.Get(unit)), entities);
        }
        // A survivor keeps its tile and is not replaced. Even after a kill the tile must accept a
        // unit: a steppable one on it is no obstacle, but a temporary tile is.
        if (unit.IsDead(State) && chainTile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false))
            Execute(
                DSL.Spawn(
                    DSL.Caster, DSL.Get(chainTile), Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. AttackAndHealth(abilityState)] }),
                entities);
    }
}

/// <summary>A wounded caster strengthens friends of darkness and weakens enemies of light, twice as much when it is close to death.</summary>
public sealed class HornOfDespairAbility() : AActiveAbility(
    new(
        true, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterMatchesDynamicRule | TargetingRule.AddCaster),
    AbilityAttackType.Others)
{
    public TargetsSelector TilesInRange() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: true, Constant(Const.range));
    public TargetsSelector FriendlyDarkUnits(ITargetsSelector tiles) => DSL.UnitsWithAffinity(DSL.Friends(DSL.Caster, tiles), UnitAffinity.Black);
    public TargetsSelector EnemyLightUnits(ITargetsSelector tiles) => DSL.UnitsWithAffinity(DSL.Enemies(DSL.Caster, tiles), UnitAffinity.White);

    /// <summary>
    /// At full health nothing is missing, and the caster is refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles) =>
        caster.GetStat(StatType.Health, StatPart.Missing) == 0 ? TargetingRule.CasterMatchesDynamicRule : TargetingRule.None;

    /// <summary>
    /// Since &amp;&amp; binds more tightly than ||, there are two valid pairs: an enemy with White
    /// affinity, or a friend with Black.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target.IsEnemy(caster, State) && target.HasAffinity(UnitAffinity.White) || target.IsFriend(caster, State) && target.HasAffinity(UnitAffinity.Black)
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The threshold itself counts as close to death: if hpPct is 25, a caster at 25 percent
        // gets 2 and one at 26 gets 1. A bonus of 10 then becomes 20, and a reduction of 10
        // becomes -20.
        int despair = Config.GetNumberConstant(Const.hpPct) >= entities.Caster.GetStat(StatType.Health, StatPart.CurrentPct) ? 2 : 1;
        var bonus = DSL.Get(Config.GetVariableForLevel(Var.extraDmg, abilityState) * despair);
        var malus = DSL.Get(-Config.GetVariableForLevel(Var.dmgReduction, abilityState) * despair);
        // One cached set of tiles serves both stat changes and the choice of tiles to darken.
        var tiles = DSL.Cache(TilesInRange());
        Run(
            GroupType.HornOfDespair_DarkUnits,
            DSL.AddStaticStatModifierEffect(FriendlyDarkUnits(tiles), EffectType.HornOfDespair_ExtraDmg, StatType.Attack, bonus, 3));
        Run(
            GroupType.HornOfDespair_LightUnits,
            DSL.AddStaticStatModifierEffect(EnemyLightUnits(tiles), EffectType.HornOfDespair_DmgReduction, StatType.Attack, malus, 2));
        // Select makes the random choice now and once, so the group below works through a fixed
        // list.
        var darkened = DSL.PickRandomly(tiles, Constant(Const.nrOfTiles)).Select(entities);
        Run(
            GroupType.HornOfDespair_Darkness,
            DSL.Foreach(DSL.Get(darkened), tile => DSL.AddEffect(EffectType.Darkness, AbilityStateReference, tile)));

        void Run(GroupType groupType, AbilityBehaviour step) => Execute(DSL.Group(step, DSL.None(), groupType), entities);
    }
}
