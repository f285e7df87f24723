namespace KalnBattle;

/// <summary>Strikes the longest line of enemies that begins at the target. Killed enemies are replaced by spawned units.</summary>
public sealed class DarkDragonAbility() : AActiveAbility(TargetingOptions.NormalAttackTileOptions, AbilityAttackType.Others)
{
    /// <summary>The longest line of enemies. Among lines of equal length the one found first counts.</summary>
    public List<IEntity> FindLongestChainOfEnemies(IEntity caster, IEntity target) => DSL.MaxLength(
        [
            DSL.Get(target),
            .. DSL.SurroundingTiles(DSL.Get(target), includeCenter: false).Select().Select(tile => DSL.Get(GetTargetChain(caster, target, tile))),
        ]).Select();

    /// <summary>The target, and the tiles that follow it in a straight line through <paramref name="directionTile"/>, as long as enemies are on them.</summary>
    public List<IEntity> GetTargetChain(IEntity caster, IEntity target, IEntity directionTile)
    {
        List<IEntity> chain = [target];
        var step = BattleQuery.GetVector(target, directionTile);
        // Without a direction the next tile is the tile itself, so the loop must end there.
        while (BattleQuery.GetTileInDirection(chain[^1], step) is { } next && !next.Equals(chain[^1].GetMainTile(State)) && next.GetUnit(State) is { } unit &&
            unit.MatchesUnitSelectionType(UnitSelectionType.OnlyAliveAndTargetable, State) && !unit.IsFriend(caster, State))
            chain.Add(next);
        return chain;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var chain = FindLongestChainOfEnemies(entities.Caster, entities.Target);
        for (int i = 0; i < chain.Count; i++)
        {
            var (tile, isFirst) = (chain[i], i == 0);
            Execute(DSL.Group(() => AttackTile(tile, isFirst, abilityState, entities), DSL.Get(tile), GroupType.DarkDragon), entities);
        }
    }

    private void AttackTile(IEntity chainTile, bool isFirst, AbilityState abilityState, AbilityEntities entities)
    {
        var unit = chainTile.GetUnit(State);
        Execute(DSL.AddEffect(EffectType.Darkness, AbilityStateReference, DSL.Get(chainTile)), entities);
        if (unit != null)
        {
            var damage = isFirst ? MinMaxDamage(abilityState) : MinMaxAdjacentDamage(abilityState);
            if (unit.HasAffinity(UnitAffinity.White)) damage = DSL.Double(damage);
            Execute(HitWithAbility(DSL.Get(unit), damage, DamageType.Physical) & DSL.KillDeadUnits(DSL.Caster, DSL.Get(unit)), entities);
        }
        if (unit.IsDead(State) && chainTile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false))
            Execute(
                DSL.Spawn(
                    DSL.Caster, DSL.Get(chainTile), Config.GetStringConstant(Const.unitToSpawn), new() { OverrideStats = [.. AttackAndHealth(abilityState)] }),
                entities);
    }
}
