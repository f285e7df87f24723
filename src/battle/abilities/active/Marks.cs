/*
 * Holds abilities whose main result is an effect, a bond or a mark, though some strike as well.
 * Several classes override GetDynamicInvalidTargetReason, where TargetingRule.None accepts the
 * target and another value names the reason for refusing it. Once a target is accepted,
 * ExecuteBehaviour builds selectors and behaviours through the DSL and runs them with Execute.
 * Abilities with a pending attack put one effect on the tiles or units aimed at and a second on
 * the attacker, and the two belong together.
 */
using KalnCore;

namespace KalnBattle;

// Abilities that mark units and tiles for what happens later.

/// <summary>Weakens the target, and has it and a friend of the caster next to it fight each other.</summary>
public sealed class MindControlAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Accepts the target as soon as one friend of the caster beside it is not steppable. With no
    /// such neighbour there is nobody to fight, and the target is refused.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        foreach (var unit in BattleQuery.GetAdjacentUnits(targetTiles, friendsOf: caster))
            if (!unit.IsSteppable())
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var turns = DSL.TurnsFromRounds(2);
        // Also asks that the friend can be attacked, which the targeting check does not. The list
        // can therefore be empty for a target that was accepted.
        var friends = DSL.Attackable(DSL.AdjacentFriends(DSL.Owner, DSL.Target, unique: true));
        // Cached because the choice is used in both bonds and in the Inform step. Evaluated anew
        // each time, it could name a different friend once health has changed.
        var taunter = DSL.Cache(DSL.First(DSL.SortByFormula(friends, DSL.StatAmount(DSL.ActiveTarget, StatType.Health)), 1));
        // The two bonds mirror each other: the first ties the target to the chosen friend, the
        // second ties that friend to the target. Both last the same two rounds.
        var taunt = DSL.AddBondEffect(EffectType.Taunted_OnlySpecificTargets, AbilityStateReference, DSL.Caster, DSL.Target, taunter, turns)
            & DSL.AddBondEffect(EffectType.MindControl_Taunter, AbilityStateReference, DSL.Caster, taunter, DSL.Target, turns);
        // The two damage effects reach immune targets too. Only the taunt is held back from them,
        // and it is also skipped when no friend was found.
        Execute(
            AddEffect(EffectType.MindControl_OutoingDamageReduction, DSL.Target, turns)
            & AddEffect(EffectType.MindControl_IncomingDamageBonus, DSL.Target, turns)
            & DSL.If(!DSL.HasTrait(DSL.Target, UnitTrait.Immune), DSL.Inform(TagKey.Custom_Unit_Id, taunter) & DSL.If(taunter, taunt)),
            entities);
    }
}

/// <summary>Aims at a cone of tiles, which it showers later.</summary>
public sealed class NeedsMorePokkaAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(2), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.CasterHas3Tiles),
    AbilityAttackType.Others)
{
    public TargetsSelector GetTilesForConeFromTile() => GetTilesForConeFromTile(DSL.Target);
    /// <summary>
    /// Takes the tile as a parameter so that the cone can be asked for a tile other than the
    /// current target.
    /// </summary>
    public TargetsSelector GetTilesForConeFromTile(ITargetsSelector targetTile) => GetCone(DSL.CasterTiles, targetTile);

    /// <summary>
    /// The length of the cone comes from the config and is separate from the range of 2 in the
    /// constructor, which limits where the aimed tile may be.
    /// </summary>
    private TargetsSelector GetCone(ITargetsSelector casterTiles, ITargetsSelector targetTile) =>
        DSL.TilesInConeShapeForBossWide(casterTiles, targetTile, Config.GetNumberConstant(Const.range));

    /// <summary>The cone begins in front of two of the caster's tiles, and must have an enemy in it.</summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // The caster covers three tiles. A tile straight in front touches two of them, while one
        // off a corner touches one and is refused. The cone is not computed unless this holds.
        var isInFront = casterTiles.FindAll(tile => BattleQuery.AreEntitiesAdjacent(tile, target)).Count == 2;
        return isInFront && HasEnemiesInArea(caster, target, casterTiles, GetCone(DSL.Get(casterTiles), DSL.Get(target)).SelectTiles())
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;
    }

    /// <summary>
    /// Nothing is hit yet. The tiles of the cone are marked now, so the area stays the one chosen
    /// at this moment, and the owner carries the attack.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.NeedsMorePokka_PendingTarget, GetTilesForConeFromTile()) & AddEffect(EffectType.NeedsMorePokka_PendingAttack, DSL.Owner), entities);
}

/// <summary>Draws all enemies around onto itself, and strikes back later.</summary>
public sealed class OverwhelmingWrathAbility() : AActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>
    /// The damage reduction and the taunt last one round, while the two pending effects are given
    /// no duration here. Caster and target of the pending attack are the same unit, so the later
    /// blow is centred on the caster.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.OverwhelmingWrath_RangeDmgReduction, DSL.Caster, DSL.TurnsFromRounds(1))
        + AddBondToCaster(EffectType.Taunted_OnlySpecificTargets, DSL.AdjacentEnemies(DSL.Owner, unique: true), DSL.TurnsFromRounds(1))
        + AddBondToCaster(EffectType.OverwhelmingWrath_PendingAttack, DSL.Caster)
        + AddEffect(EffectType.OverwhelmingWrath_PendingTarget, DSL.Caster),
        entities);
}

/// <summary>Attacks the target, and aims at the tiles around it.</summary>
public sealed class PoundThemToDustAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>A circle in reach of the target that leaves the caster out, if possible away from the edge of the board.</summary>
    public TargetsSelector AdjacentTiles()
    {
        // Units within one tile of a candidate centre, the centre included. ActiveTarget stands
        // for the candidate that the filter below is looking at.
        var units = DSL.SurroundingUnits(DSL.ActiveTarget, 1, unique: true, includeCenter: true);
        // Candidates are the target's tiles and their neighbours, so the circle takes in at least
        // one tile of the target. A centre whose circle would hold the caster is dropped.
        var centres = DSL.Filter(DSL.TargetTiles + DSL.AdjacentTiles(DSL.TargetTiles), !DSL.Contains(units, DSL.Caster));
        // Counts a candidate's neighbours without the caster's tiles. A tile on the edge has fewer
        // neighbours: with four, one of them the caster's, it scores 3.
        var room = DSL.Count(DSL.AdjacentTiles(DSL.ActiveTarget) - DSL.CasterTiles);
        // The centre appears twice in the result, as the middle and as the origin of the ring. The
        // cache makes both uses mean the same tile.
        var centre = DSL.Cache(DSL.First(DSL.SortByFormula(centres, room), 1));
        return DSL.AdjacentTiles(centre) + centre;
    }

    /// <summary>
    /// The normal attack comes first, then the marks for the later blow. AbilityType goes along
    /// with the attack so that it is attributed to this ability.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, triggerAbilityOrEffect: AbilityType)
        & AddEffect(EffectType.PoundThemToDust_PendingTarget, AdjacentTiles())
        & AddEffect(EffectType.PoundThemToDust_PendingAttack, DSL.Owner),
        entities);
}

/// <summary>Hits and poisons a line of tiles, which grows with every round and every repair by the caster's mechanics.</summary>
public sealed class RadBombardmentAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(1), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.AllowUntargetableTarget | TargetingRule.AllowUnwalkableTargetTile),
    AbilityAttackType.Others)
{
    /// <summary>
    /// One tile, plus one for each round started, plus the repairs done by living friendly
    /// mechanics. With three rounds started and two repairs the line is 1 + 3 + 2 = 6 tiles. A
    /// mechanic who dies takes its repairs out of the sum.
    /// </summary>
    private IAmountFormula LineLength => DSL.Sum(
        DSL.One, DSL.RoundsStarted(DSL.Caster),
        DSL.TotalRepairActionsAmount(DSL.UnitsWithTrait(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), UnitTrait.Mechanic)));

    /// <summary>The farthest comes first.</summary>
    public TargetsSelector GetAffectedTiles()
    {
        // The line does not stop at a blocker. Blocking tiles are taken out afterwards, so tiles
        // behind an obstacle are still hit.
        var line = DSL.TilesBehindInLine(DSL.CasterTile, DSL.TargetTiles, new(untilBlocker: false, changePositionPerTile: true), LineLength);
        return DSL.SortReverse(line) - DSL.Blocking(line);
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Without a caster tile, or with the caster's own tile as target, the line has no
        // direction, so the request is refused before any line is computed.
        if (casterTiles.Count == 0 || casterTiles[0].Equals(target)) return TargetingRule.ValidRequest;
        // A direction is good if at least one tile is left once the blocking ones are removed.
        // Whether anyone stands there does not matter.
        return GetAffectedTiles(caster, casterTiles[0], targetTiles).Count > 0 ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    public override OrderedSet<IEntity> GetPossibleAdditionalTargetTilesForDangerZone(IEntity caster, IEntity? casterTile, OrderedSet<IEntity> targetTiles)
    {
        var tiles = new OrderedSet<IEntity>();
        // Every target tile gives a line of its own, so they are passed one at a time. The set
        // keeps a tile once even where lines overlap.
        foreach (var tile in targetTiles) tiles.AddRange(GetAffectedTiles(caster, casterTile, [tile]));
        return tiles;
    }

    /// <summary>
    /// Runs the selector outside an execution. It reads the caster's tile and the target tiles from
    /// the entities, so these are filled in by hand for the direction being tested.
    /// </summary>
    private List<IEntity> GetAffectedTiles(IEntity caster, IEntity? casterTile, List<IEntity> targetTiles) => GetAffectedTiles().SelectTiles(
        new(caster: caster, actor: caster, owner: caster, casterTile: casterTile, casterTiles: [casterTile!], targetTiles: targetTiles));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var tiles = GetAffectedTiles();
        // Not made unique, so a unit that covers two tiles of the line is listed twice.
        var units = DSL.Units(tiles, unique: false);
        // The strike takes in friends as well as enemies on the line. Only enemies are pinned, and
        // the contamination goes to the tiles, occupied or not.
        Execute(
            StrikeWithAbility(units, MinMaxDamage(abilityState))
            + AddEffect(EffectType.Pinned, DSL.Enemies(DSL.Owner, units))
            + DSL.AddEffect(EffectType.Contaminated, AbilityStateReference, tiles),
            entities);
    }

    /// <summary>
    /// Uses the same LineLength as the attack, so the number in the text follows the real line.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfTilesCurrent, LineLength.Calculate(entities) } };
}

/// <summary>Marks an enemy who killed one of the caster's kin.</summary>
public sealed class RevealAbility() : AActiveAbility(
    new(TargetingOptions.DefaultAbilityDamageOptions, TargetingRule.TargetMatchesDynamicRule | TargetingRule.AllowObscuredTarget), AbilityAttackType.Others)
{
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // Without a target there is nothing to object to, so the rule passes.
        if (target == null) return TargetingRule.None;
        // Inactive marks count too, so a second one cannot be stacked on a target that already
        // bears one.
        if (target.HasEffect(State, EffectType.Revealed, onlyActive: false)) return TargetingRule.TargetMatchesDynamicRule;
        // One fitting victim is enough. It must belong to the faction and be a friend of the
        // caster: a Sylvarin of the other side does not count.
        foreach (var fallen in BattleQuery.GetDeadUnitsKilledBy(target))
            if (fallen.HasFaction(UnitFaction.Sylvarin) && fallen.IsFriend(caster, State))
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(AddEffect(EffectType.Revealed, DSL.Target, DSL.TurnsFromRounds(Constant(Const.nrOfRounds))), entities);
}
