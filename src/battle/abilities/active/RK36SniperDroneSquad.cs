/*
 * Replaces a ranged attack by a drone that is spawned near the target and shoots at once, while in
 * melee the base attack is used. PickTile is the shared core: the targeting check asks it whether
 * any place exists, and execution and prediction ask it for the best one. Execution then makes
 * room in the squad, spawns the drone, gives it its effects and lets it attack. The prediction
 * changes the caster's effect list for a moment and must restore it.
 */
namespace KalnBattle;

/// <summary>Does nothing itself: the owner's regular attack sends the drones.</summary>
public sealed class RK36SniperDroneSquadAbility : InitGrant
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

/// <summary>Spawns a drone where it can hit the target, and makes it shoot at once. With adjacent enemies the caster attacks by itself instead.</summary>
public sealed class RK36SniperDroneSquadAttackAbility() : ABrem_NormalAttackAbility(
    TargetingOptions.CustomBremNormalAttackOptions(TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.SummonAndAttackTarget)
{
    private readonly UtilityDefinition _placeOfDrone = new(
        [new UtilityBucket([new(UtilityType.Tile), new(UtilityType.RK36SniperDroneSquad_ClosestToParent)])]);

    private string DroneId => Config.GetStringConstant(Const.unitId);

    public bool IsMeleePosition(AbilityEntities entities) => DSL.IsMeleePosition().ShouldTrigger(entities, EventTriggerType.Custom);

    /// <summary>The drones that are on the board, the weakest first.</summary>
    public TargetsSelector AlreadySpawnedSummonsSortedSelector() => DSL.SortByFormula(
        DSL.UnitsWithId(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), DroneId), DSL.StatAmount(DSL.ActiveTarget, StatType.Health), ascending: true);

    /// <summary>
    /// True as soon as the limit is reached, not only beyond it, because one more drone is about to
    /// arrive. The selector is evaluated at the call.
    /// </summary>
    public bool HasToManySummons(AbilityEntities entities, ITargetsSelector drones) =>
        drones.Count(entities) >= Config.GetNumberConstant(Const.maxSummons);

    public IAmountFormula AttackAmount() => DSL.StatAmount(DSL.Caster, StatType.Attack);

    /// <summary>The tile for the next drone. When the squad is complete and there is no free tile, that is the tile of its weakest drone.</summary>
    /// <param name="pickFirst">Whether the first suitable tile is taken instead of the best.</param>
    public IEntity? PickTile(AbilityEntities entities, bool pickFirst)
    {
        // The search is centred on the target and uses the drone's range, so the caster's distance
        // does not limit it here.
        int range = BattleQuery.GetUnitMaxRange(DroneId);
        var tiles = new List<IEntity>();
        foreach (var tile in BattleQuery.GetSurroundingTiles(entities.Target.GetTiles(State), range, onlyWalkable: true, includeCenter: true))
        {
            // A tile must have room, must not be reserved for a unit that is still to be placed,
            // and must allow the drone to attack the target.
            if (!tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false) ||
                tile.IsTilePendingDrafting(State, EntityId.NO_ENTITY) ||
                !BattleQuery.IsTargetInAttackRangeForSummon(entities.Caster, DroneId, tile, entities.Target)) continue;
            // Enough for the targeting check, which needs only to know that a place exists and so
            // avoids the sorting.
            if (pickFirst) return tile;
            tiles.Add(tile);
        }
        return tiles.Count > 0
            ? DSL.SortTilesByUtilityForSummon(DSL.Get(tiles), _placeOfDrone, DSL.Owner).SelectFirst(entities)
            : PickTileOfWeakestDrone(entities, range);
    }

    /// <summary>
    /// The fallback when no free tile qualifies. Below the limit it gives null, because no drone
    /// has to leave and so no tile becomes free.
    /// </summary>
    private IEntity? PickTileOfWeakestDrone(AbilityEntities entities, int range)
    {
        var drones = AlreadySpawnedSummonsSortedSelector();
        if (!HasToManySummons(entities, drones)) return null;
        var targetTiles = DSL.Tiles(DSL.Target);
        // Keeps the weakest drone's tile only if it lies within range of the target and in its
        // line of sight.
        var inSight = DSL.UnobscuredTiles(targetTiles, DSL.Tiles(DSL.First(drones, 1)) & DSL.SurroundingTiles(targetTiles, includeCenter: false, range));
        return DSL.FilterTilesIfCanAttackTargetTileFrom(DSL.Caster, DSL.Target, inSight).SelectTile(entities);
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // In melee the caster attacks by itself, so no place for a drone is required.
        if (target == null || IsMeleePosition(new(caster: caster, target: target, casterTiles: casterTiles))) return TargetingRule.None;
        return PickTile(new(caster: caster, owner: caster, target: target), pickFirst: true) != null ? TargetingRule.None : TargetingRule.ValidRequest;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        if (IsMeleePosition(entities))
        {
            base.ExecuteBehaviour(abilityState, entities);
            return;
        }
        if (PickTile(entities, pickFirst: false) is not { } tile) return;
        // Clears the chosen tile if it is the one of the weakest drone; on a free tile it removes
        // nothing.
        Execute(DSL.RemoveUnit(DSL.UnitsWithId(DSL.Get(tile), DroneId)), entities);
        var drones = AlreadySpawnedSummonsSortedSelector();
        // Counted after the removal above, so only one drone is ever given up for the new one.
        // With a limit of 3 and 3 drones, a free tile leads to a removal here, while a reused tile
        // has already brought the count to 2.
        if (HasToManySummons(entities, drones)) Execute(DSL.RemoveUnit(DSL.First(drones, 1)), entities);
        var arrived = Execute(DSL.Spawn(DSL.Caster, DSL.Get(tile), DroneId, SpawnUnitOptions.WithStatsFromConfig(Config, abilityState)), entities).SpawnedUnits;
        // If nothing was spawned, the loop is skipped but the target still gets the effect below.
        foreach (var unit in arrived ?? [])
        {
            var drone = DSL.Get(unit);
            // Both effects must be on the drone before it attacks, or its first shot is resolved
            // without them.
            Execute(DSL.AddEffect(EffectType.RK36SniperDroneSquad_InitialDmg, AbilityStateReference, drone), entities);
            Execute(DSL.AddEffect(EffectType.RK36SniperDroneSquad_ResetInitialDmg, AbilityStateReference, drone), entities);
            Execute(DSL.UseNormalAttack(drone, DSL.Target, AbilityType), entities);
        }
        Execute(
            DSL.AddEffect(EffectType.Lumivex, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Sum(DSL.TurnsFromRounds(1), DSL.One)), entities);
    }

    public override DamagePredictionResult PredictAttack(AbilityEntities entities, AbilityState abilityState, bool bypassArmor)
    {
        if (IsMeleePosition(entities)) return base.PredictAttack(entities, abilityState, bypassArmor);
        // Picks the place under simulated effects with the caster at its planned position. Without
        // a place the prediction has no scenarios.
        if (OperationProcessor.SimulateEffects(entities.Caster, entities.CasterPosition, () => PickTile(entities, pickFirst: false)) is not { } tile)
            return new() { BlockScenarios = [] };
        // The stat counts hits beyond the first, so a value of 2 gives 3 hits.
        int hits = entities.Caster.GetStat(StatType.ExtraHits, StatPart.Current) + 1;
        // Relies on the drone having a ranged weapon in its configuration; the profile is read
        // without a null check.
        var weapon = BattleQuery.GetRangedWeaponProfileFromConfig(DroneId)!;
        (int Index, EntityId Id)? detached = null;
        try
        {
            // A reused tile still holds the old drone, which then stands in as the attacker; on an
            // empty tile the caster does. The damage comes from the caster's Attack either way.
            var prediction = BattleQuery.GetAttackPrediction(
                tile.GetUnit(State) ?? entities.Caster, entities.Target, tile, AbilityType, () => AttackAmount().Calculate(entities), () => hits, bypassArmor,
                BattleQuery.GetDamageProfile(weapon.DamageProfileType)?.Value, prePredictionAction: Detach, postPredictionAction: Attach);
            using var additionalHits = GetAdditionalHitsFromEffectsForPrediction(entities, weapon.DamageProfileType);
            return AddAdditionalHitsToPrediction(entities, prediction, weapon.DamageProfileType, additionalHits, Detach, Attach);
        }
        finally
        {
            // Restores the effect even when the prediction throws between Detach and Attach.
            Attach();
        }

        void Detach() => detached = PrePrediction(entities);

        void Attach()
        {
            PostPrediction(entities, detached);
            // Cleared so that a repeated Attach, such as the one in the finally block, does not
            // insert the effect twice.
            detached = null;
        }
    }

    /// <summary>Removes the caster's weakness in close combat for the prediction, because the drone does not have it.</summary>
    /// <returns>The data with which <see cref="PostPrediction"/> restores the effect; null when the caster does not have it.</returns>
    public (int Index, EntityId Id)? PrePrediction(AbilityEntities entities)
    {
        if (!entities.Caster.TryGetComponent(out EffectsOwnedComponent? effects)) return null;
        int index = effects.ActiveEffectIds.FindIndex(
            id => State.Get(id)?.GetComponent<EffectComponent>().EffectType == EffectType.CloseCombatWeakness_StartedTurnAdjacentToEnemy);
        if (index < 0) return null;
        var id = effects.ActiveEffectIds[index];
        // This changes the caster's real list, so each removal must be paired with PostPrediction.
        // The stored index is right only while the list is not changed in between.
        effects.ActiveEffectIds.RemoveAt(index);
        return (index, id);
    }

    /// <summary>Restores the effect at its old place, because the order of the caster's effects matters.</summary>
    public void PostPrediction(AbilityEntities entities, (int Index, EntityId Id)? detached)
    {
        if (detached is { } effect) entities.Caster.GetComponent<EffectsOwnedComponent>().ActiveEffectIds.Insert(effect.Index, effect.Id);
    }
}
