/*
 * Holds abilities that spawn units, some with a Behaviour in their SpawnUnitOptions that makes
 * them attack. In that Behaviour DSL.ActiveTarget stands for the new unit, while DSL.Target is
 * still the target of the ability. Others order the attack in a step of their own, and
 * ResurrectionOrbAbility orders none. Steps that need free tiles or a living caster come after
 * those that change them, so the order within an ExecuteBehaviour matters.
 */
namespace KalnBattle;

// Abilities that bring units, which attack at once.

/// <summary>Surrounds the target with decoys, and replaces half of them by fighters.</summary>
public sealed class CultDemagogueAbility() : AActiveAbility(TargetingOptions.DefaultAbilityDamageOptions, AbilityAttackType.Others)
{
    public int GetDecoyAmount(AbilityState abilityState) => Config.GetVariableForLevel(Var.nrOfSummons, abilityState);

    /// <summary>
    /// The target's own tile is left out, and so are tiles that cannot take a unit.
    /// </summary>
    public TargetsSelector PossibleTilesForDecoys() =>
        DSL.CanAddUnit(DSL.SurroundingTiles(DSL.Target, includeCenter: false, Constant(Const.range_2)), DSL.True);

    public TargetsSelector FriendlyDecoysAroundTarget() => UnitsAroundTarget(Const.unitId);
    public TargetsSelector FriendlyNeophytesAroundTarget() => UnitsAroundTarget(Const.unitId_2);

    /// <summary>
    /// Looks for enemies of the target, which are friends of the caster; hence the names of the two
    /// callers.
    /// </summary>
    private TargetsSelector UnitsAroundTarget(AbilityConstantType id) =>
        DSL.UnitsWithId(DSL.SurroundingEnemies(DSL.Target, Constant(Const.range_2), unique: true), Config.GetStringConstant(id));

    /// <summary>It takes room for decoys, or one that is there already.</summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        if (BattleQuery.GetFreeSurroundingTiles(caster.GetMainTile(State), Config.GetNumberConstant(Const.range_2)).Count > 0) return TargetingRule.None;
        var decoy = Config.GetStringConstant(Const.unitId);
        foreach (var unit in BattleQuery.GetAllAliveUnits(caster.GetCurrentOwnerEntityId()))
            if (DSL.UnitsWithId(DSL.Get(unit), decoy).Count() > 0)
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var decoys = FriendlyDecoysAroundTarget();
        // Rounds up, so five decoys give three places. Decoys from an earlier use that stand in
        // range are counted too. The cache holds the random choice.
        var places = DSL.Cache(DSL.PickRandomly(DSL.Tiles(decoys), DSL.Half(DSL.Count(decoys), RoundingRule.Ceil)));
        // The decoys come first, because the fighters take over tiles of decoys. Last, all
        // fighters around the target act, those of an earlier use included.
        Execute(
            DSL.Group(
                DSL.Spawn(DSL.Owner, DSL.PickRandomly(PossibleTilesForDecoys(), GetDecoyAmount(abilityState)), Config.GetStringConstant(Const.unitId), default),
                DSL.None(), GroupType.CultDemagogue_SummonDecoy)
            + DSL.Group(
                DSL.Spawn(DSL.Owner, places, Config.GetStringConstant(Const.unitId_2), SpawnUnitOptions.WithStatsFromConfig2(Config, abilityState)),
                DSL.None(), GroupType.CultDemagogue_SummonNeophyte)
            + DSL.PerformAIAction(FriendlyNeophytesAroundTarget(), actAsAGroup: false, forced: true),
            entities);
    }
}

/// <summary>Brings reinforcements from the edge of the board, and has all of the caster's people attack.</summary>
public sealed class DaGreatHurrokAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    /// <summary>
    /// Grows with the living enemies: four of them and a constant of 2 bring 8 units.
    /// </summary>
    public IAmountFormula AmountOfSummon2() =>
        DSL.Multiply(DSL.Count(DSL.Enemies(DSL.Caster, DSL.AllAliveUnits())), Constant(Const.nrOfSummons_2));

    public TargetsSelector GetPeople(IEntity caster) => DSL.UnitsFromFaction(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), caster.GetFaction());

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // One cached group goes through movement, extra hits, attack and end of turn, so that the
        // units which attack are those that got the bonuses. FinishTurn comes last, as the attack
        // has to take place before their turn is closed.
        var people = DSL.Cache(GetPeople(entities.Caster));
        Execute(
            SpawnBehavior(Const.unitId, SummonOptions(abilityState), Constant(Const.nrOfSummons))
            & SpawnBehavior(Const.unitId_2, SpawnUnitOptions.WithStatsFromConfig2(Config, abilityState), AmountOfSummon2())
            & DSL.AddStaticStatModifierEffect(
                people, EffectType.DaGreatHurrok_ExtraMovment, StatType.Movement, Constant(Const.extraMovement), turns: 1, isHidden: true)
            & DSL.AddEffect(EffectType.DaGreatHurrok_ExtraHits, AbilityStateReference, people)
            & DSL.Foreach(people, unit => DSL.PerformAIAttack(unit))
            & DSL.FinishTurn(people),
            entities);
    }

    /// <summary>In the highest rows first, and there on tiles without a steppable unit.</summary>
    private AbilityBehaviour SpawnBehavior(AbilityConstantType unitId, SpawnUnitOptions options, IAmountFormula amount)
    {
        // The amount orders the tiles of one row: 0 comes before 1, the value of a tile with a
        // steppable unit.
        var tiles = DSL.SortByRow(
            DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true, DSL.ConditionalAmount(DSL.HasTrait(DSL.ActiveTarget, UnitTrait.Steppable), 1, 0));
        return DSL.Spawn(DSL.Caster, DSL.First(tiles, amount), Config.GetStringConstant(unitId), options);
    }
}

/// <summary>Drops as many units next to the target as the caster has had turns.</summary>
public sealed class DeathFromAboveAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    public TargetsSelector GetPossibleSpawnTiles(ITargetsSelector target) => DSL.CanAddUnit(DSL.AdjacentTiles(target));
    public int GetNumSummons(IEntity caster) => caster.GetStat(StatType.TurnsStarted, StatPart.Current);

    /// <summary>
    /// Tiles are filled from the one nearest to the caster. After three started turns, the three
    /// nearest free tiles each get a unit, which then makes a normal attack on the target if it
    /// can.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, DSL.First(DSL.SortByDistance(GetPossibleSpawnTiles(DSL.Target), DSL.Caster), GetNumSummons(entities.Caster)),
            Config.GetStringConstant(Const.unitToSpawn),
            SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) }),
        entities);

    /// <summary>
    /// Gives the number from the turns alone; how many tiles are free is not looked at.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfSummonsCurrent, GetNumSummons(entities.Caster) } };
}

/// <summary>Brings units next to the target, one after the other, as long as both live and stay near each other.</summary>
public sealed class IncursionAbility() : AActiveAbility(
    new(false, TargetingRange.FromConfig, RangedBool.IfRangedCaster, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Resolved to a unit once, so the conditions, the tiles and the attacks of the summons
        // keep to it through the whole chain.
        var target = DSL.Get(DSL.Target.SelectUnit(entities));
        var goesOn = DSL.IsAlive(DSL.Caster) & DSL.IsAlive(target) & DSL.IsInRange(DSL.Caster, target, Constant(Const.range));
        // Once the caster or the target is dead or they are too far apart, this yields no tile,
        // and the chain has nowhere to put the next unit. With maxSummons 4 and a target that dies
        // to the second unit, two are brought.
        var tiles = DSL.If(goesOn, DSL.CanAddUnit(DSL.AdjacentTiles(target)), DSL.None());
        var options = SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, target, AbilityType) };
        Execute(
            DSL.ChainBehaviour(
                DSL.Get([]), _ => tiles, Variable(Var.maxSummons, abilityState),
                DSL.Spawn(DSL.Caster, DSL.ActiveTarget, Config.GetStringConstant(Const.unitId), options)),
            entities);
    }
}

/// <summary>Pushes the enemies in front of the caster away, and fills their places.</summary>
public sealed class ItItchesAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.True, TargetingRule.TargetIsTile | TargetingRule.TargetTileHasEnemyUnit),
    AbilityAttackType.DirectTargetAttack)
{
    // Whoever is led may go on.
    private AbilityTrigger CanMoveAfter => DSL.IsInTeamSynapseRange(DSL.Caster, DSL.Caster);

    /// <summary>
    /// Uses the condition that also resets the movement in ExecuteBehaviour, so a caster that may
    /// move on does not have its turn ended.
    /// </summary>
    public override IAbilityTrigger EndsTurn() => !CanMoveAfter;

    /// <summary>
    /// Covers the target tile and those next to both it and the caster. An enemy that fills several
    /// of them is taken once.
    /// </summary>
    public TargetsSelector GetTargetUnits() =>
        DSL.Enemies(DSL.Caster, DSL.Units(DSL.Target + DSL.AdjacentTilesIntersection(DSL.CasterTile, DSL.Target), unique: true));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var units = DSL.Get(GetTargetUnits().SelectUniqueUnits(entities));
        // Kept before the push, because afterwards the units' tiles would be the new ones.
        var places = DSL.Get(units.SelectUniqueTiles(entities));
        ExecuteAtomic(
            AddEffect(EffectType.Pinned, units)
            & DSL.Reserve(DSL.Owner, places)
            & DSL.DisplaceUnitInAdjacentDirection(DSL.Caster, units, DSL.VectorFromAdjacentTo(DSL.CasterTile, DSL.Target))
            & DSL.RemoveReservation(DSL.Owner, places),
            entities, GroupType.Ability_AtomicGroup);
        Execute(DSL.If(CanMoveAfter, DSL.ResetMovement(DSL.Owner)), entities);

        var options = SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget, overrideMovement: DSL.Zero) };
        // A place that is still taken after the push is left out by CanAddUnit and gets no unit.
        // Zero movement makes the new units attack from where they appear.
        var summon = DSL.Spawn(DSL.Caster, DSL.CanAddUnit(places), Config.GetStringConstant(Const.unitId), options);
        // Dead units are cleared before the spawn, so that their tiles are free for it.
        Execute(
            DSL.Group(
                DSL.Kill(DSL.Caster, DSL.DeadUnits(units), KillUnitBehaviourOptions.ForClearDeadUnits()) & summon, DSL.Owner, GroupType.Ability_Summon),
            entities);
    }
}

/// <summary>Brings a guard to a tile next to the caster.</summary>
public sealed class MasterOfTheTutelariesAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SummonOptions(abilityState, DSL.AbilityLevelAmount(DSL.Owner, AbilityType));
        // The guard attacks from the tile it was put on, without moving first.
        options.Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget);
        Execute(
            AddEffect(EffectType.MasterOfTheTutelaries, DSL.Caster, DSL.One)
            & DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitId), options),
            entities);
    }
}

/// <summary>Units rise where decoys of the caster stand next to it.</summary>
public sealed class MightFromBelowAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamage(abilityState);

    /// <summary>
    /// Decoys mark the spots: without a friendly one next to the caster, no tile is found and only
    /// the strike remains.
    /// </summary>
    public TargetsSelector GetPossibleSpawnTiles() => DSL.Tiles(DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Caster, unique: true), UnitTrait.Decoy));

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var strike = StrikeWithAbility(DSL.Target, GetDamage(abilityState), profile: GetDamageProfileOrDefault(DamageProfileType.Psychic));
        Execute(DSL.Group(strike, DSL.Caster, GroupType.Ability_Attack), entities);
        Execute(DSL.KillDeadUnits(DSL.Caster, DSL.Target), entities);
        var options = SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) };
        var summon = DSL.Spawn(DSL.Caster, GetPossibleSpawnTiles(), Config.GetStringConstant(Const.unitId), options);
        // Checked after the strike, so a caster that did not survive it brings nobody.
        Execute(DSL.If(DSL.IsAlive(DSL.Caster), DSL.Group(summon, DSL.Caster, GroupType.Ability_Summon)), entities);
    }
}

/// <summary>Brings the more units, the more turns the caster has had and the more of its menders have fallen.</summary>
public sealed class ResurrectionOrbAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsCaster), AbilityAttackType.Others)
{
    private const int MaxSummons = 6;

    public TargetsSelector GetPossibleSpawnTiles(ITargetsSelector caster) => DSL.CanAddUnit(DSL.AdjacentTiles(caster));

    public int GetMaxSummons(IEntity caster)
    {
        // Both filters get UnitSelectionType.Any, since the units to be counted are dead.
        var fallen = DSL.UnitsWithTrait(
            DSL.Friends(DSL.Get(caster), DSL.AllDeadUnits(), UnitSelectionType.Any), UnitTrait.MendingMetal, UnitSelectionType.Any);
        // Two fallen and three started turns make 5, while four and five make 9, which is cut to
        // 6.
        return Math.Min(MaxSummons, fallen.Count() + caster.GetStat(StatType.TurnsStarted, StatPart.Current));
    }

    /// <summary>
    /// The number is an upper bound; tiles are drawn at random among those next to the caster that
    /// can take a unit.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, DSL.PickRandomly(GetPossibleSpawnTiles(DSL.Caster), GetMaxSummons(entities.Caster)), Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState)),
        entities);

    /// <summary>
    /// Calls the same method as the execution, so the number shown follows the same cap.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { { AbilityLocaParamType.nrOfSummonsCurrent, GetMaxSummons(entities.Caster) } };
}
