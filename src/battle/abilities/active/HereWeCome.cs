namespace KalnBattle;

/// <summary>Announces a charge in a straight line that follows in the next turn.</summary>
public sealed class HereWeComeAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree),
    AbilityAttackType.Others)
{
    public static TargetsSelector GetPathTiles(DSLFactory dsl) => dsl.TilesInLineFromUnit(dsl.Owner, dsl.TargetTiles, dsl.CasterTile);

    /// <summary>The tiles on which the owner stands after the charge.</summary>
    public static TargetsSelector TilesToMoveTo(DSLFactory dsl) => dsl.TilesForUnitAtTile(dsl.Owner, dsl.TargetTiles);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && CanCharge(caster, casterTiles, target) ? TargetingRule.None : TargetingRule.ValidRequest;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AddBondEffect(EffectType.HereWeCome_PendingAttack, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Caster)
        // The marks are parts of the pending attack, so they end together with it when the caster dies.
        + DSL.AddEffect(
            EffectType.HereWeCome_PendingTarget, AbilityStateReference, DSL.Caster, GetPathTiles(DSL),
            new AddEffectBehaviourOptions { PartOf = DSL.BondEffects(DSL.Target, EffectType.HereWeCome_PendingAttack, DSL.Caster) }),
        entities);

    private bool CanCharge(IEntity caster, List<IEntity> casterTiles, IEntity target)
    {
        if (casterTiles is not [var origin, ..] || MovementQuery.GetDistance(origin, target) < Config.GetNumberConstant(Const.range) ||
            !BattleQuery.IsOnStraightLine(origin, target)) return false;
        var end = BattleQuery.GetTilesValidForUnitAtTile(caster, target);
        if (end.Count == 0) return false;
        var way = BattleQuery.GetTilesBetweenInLineFromUnit(new UnitPosition(casterTiles), target);
        foreach (var tile in way)
        {
            foreach (var neighbour in tile.TileNeighbours(State))
                if ((end.Contains(neighbour) || way.Contains(neighbour)) && tile.GetElevationDifference(neighbour) >= 2)
                    return false;
            if (!tile.IsWalkable()) return false;
        }
        return true;
    }
}

/// <summary>
/// The announced charge. Friends on the path are only stunned, summoned units are killed, and the end of the path is cleared. The path stays as announced, even when the owner has been moved in the meantime.
/// </summary>
public sealed class HereWeCome_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityEntities entities, AbilityState abilityState, EventTriggerType triggerType)
    {
        var end = HereWeComeAbility.TilesToMoveTo(DSL);
        var inTheWay = DSL.Units(end, unique: true, UnitSelectionType.Any) - DSL.Owner;
        // The ground at the end may have disappeared since the announcement. Units on the path are hit even then.
        bool canLand = end.SelectTiles(entities).TrueForAll(static tile => tile.IsWalkable());
        var charge = canLand ? DSL.Reserve(DSL.Owner, end) : DSL.Nothing();
        foreach (var mark in DSL.EffectsFromUnitSource(DSL.Owner, EffectType.HereWeCome_PendingTarget).Select(entities))
            charge += RunOver(DSL.Get(mark), abilityState);
        if (!canLand) return DSL.AtomicGroup(GroupType.HereWeCome_AtomicGroup, charge);
        return DSL.AtomicGroup(
            GroupType.HereWeCome_AtomicGroup,
            charge
            + DSL.KillDeadUnits(DSL.Caster, end, KillUnitBehaviourOptions.ForClearDeadUnitsBlockReviveOverkill())
            + DSL.PushAwayFromBlacklistTiles(DSL.Caster, inTheWay, end, knockbackDamage: false, UnitSelectionType.Any)
            + DSL.Kill(DSL.Caster, inTheWay, KillUnitBehaviourOptions.ForClearTile())
            + DSL.MoveUnit(DSL.Caster, end, new() { OverridePathfinderType = PathfinderType.Fly }));
    }

    private AbilityBehaviour RunOver(TargetsSelector mark, AbilityState abilityState)
    {
        var units = DSL.Units(DSL.OwnerOfEffect(mark), unique: false) - DSL.Owner;
        var stun = DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, units, DSL.TurnsFromRounds(1));
        var attack = DSL.AttackWithAbilityDamage(
            DSL.Caster, units, MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), DSL.Direct(GetHits()), AbilityType, new() { ForceOverkill = true });
        return DSL.If(
                DSL.AreFriends(units, DSL.Owner), stun,
                DSL.If(
                    DSL.HasTrait(units, UnitTrait.Summon),
                    DSL.Kill(DSL.Owner, units, KillUnitBehaviourOptions.ForClearDeadUnitsBlockReviveOverkill()), attack & stun))
            + DSL.RemoveEffect(mark);
    }
}
