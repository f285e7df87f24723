/*
 * Brings units onto the board, or marks tiles where they are to come. ExecuteBehaviour builds
 * selectors, amounts and spawn options from the DSL, then hands the finished behaviour to Execute
 * with the entities of this use. Unit ids and numbers of summons come from Config, so balance is
 * changed there. What has to outlast a use is read back from the board: the mines are found as
 * living children of the owner, and the starting place by an effect on a tile.
 */
namespace KalnBattle;

// Abilities that bring units onto free tiles.

/// <summary>Brings a unit next to the caster. It has abilities of the caster's level, and attacks at once.</summary>
public sealed class AberrantHypermorphAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SummonOptions(abilityState, DSL.AbilityLevelAmount(DSL.Owner, AbilityType));
        // The target is a free tile, so the unit that attacks from DSL.Target is the one this
        // spawn puts there. The attack therefore travels inside the spawn options.
        options.Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.Target);
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, Config.GetStringConstant(Const.unitId), options), entities);
    }
}

/// <summary>Brings a unit anywhere near those who lead the caster's side. It attacks the nearest enemy, if it can.</summary>
public sealed class AlphaWarriorAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterHasNotMoved | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree |
        TargetingRule.AllowObscuredTarget),
    AbilityAttackType.Others)
{
    /// <summary>
    /// With 0 earlier uses the ability is open; from 1 on it is closed.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;
    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// Evaluates the synapse trigger by hand, with the caster as actor too, and uses the Custom
    /// type as no game event is involved. A refusal returns the very rule that was broken.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        DSL.IsInTeamSynapseRange(DSL.Target, DSL.Caster).ShouldTrigger(new(caster: caster, actor: caster, target: target), EventTriggerType.Custom)
            ? TargetingRule.None
            : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Nearness is measured from the tile where the unit lands, not from the caster, who may be
        // far off.
        var nearest = DSL.First(DSL.NearestAttackableEnemies(DSL.Caster, DSL.TargetTiles), 1);
        var options = SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, nearest, AbilityType) };
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, GetSummonId(), options), entities);
    }
}

/// <summary>Lays mines around an enemy. Once there are enough, they creep towards it instead, and go off where an enemy is next to them.</summary>
public sealed class BioMinefieldAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy | TargetingRule.AllowNullCasterTile),
    AbilityAttackType.Others)
{
    private readonly UtilityDefinition _pushDefinition = new(UtilityType.BioMinefield_MoveTowardsTarget);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // Only living children count, so mines that have gone off make room for new ones.
        var mines = DSL.Alive(DSL.Children(DSL.Owner));
        // ActiveTarget stands for the mine being tested, so each one is judged by its own tiles.
        var atEnemies = DSL.Filter(mines, DSL.HasAdjacentEnemies(DSL.ActiveTarget, DSL.Tiles(DSL.ActiveTarget), includeSteppableOrObjects: false));
        // Mines with the blocking effect do not move, but they stay in atEnemies and can still go
        // off. Movement stands before the kill, so that a mine can close in first.
        var explode = DSL.PerformAIMovement(DSL.EntitiesWithoutEffects(mines, [EffectType.Taunted_BlockMovement]), DSL.One, _pushDefinition)
            & DSL.Kill(DSL.ActiveTarget, atEnemies);
        var options = SpawnUnitOptions.WithStatsFromConfig(
            Config, abilityState, DSL.Direct(abilityState.Level.GetValue()), DSL.Direct(abilityState.VariableMultiplierPercentage));
        // nrOfSummons_2 is how many mines one use lays; nrOfSummons, below, is how many must be
        // alive before they move instead.
        var lay = DSL.Spawn(
            DSL.Caster, DSL.RandomAdjacentFreeTile(DSL.Target, Constant(Const.nrOfSummons_2)), Config.GetStringConstant(Const.unitId), options);
        // The target is marked in both cases. If the threshold were 6 and a use laid 3, uses with
        // 0 and 3 living mines would lay more, and a use with 6 would move them.
        Execute(
            AddEffect(EffectType.BioMinefield_Target, DSL.Target, DSL.One)
            & DSL.If(DSL.AmountIsEqualOrGreater(mines, Constant(Const.nrOfSummons)), explode, lay),
            entities);
    }
}

/// <summary>Brings units around the place where the caster started.</summary>
public sealed class BreathOfSilenceAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public int GetNumSummons() => Config.GetNumberConstant(Const.nrOfSummons);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The starting place is the tile that carries the effect, so it does not matter where the
        // caster stands now.
        var start = DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.BreathOfSilence_StartPosition]);
        // Blocked tiles are dropped before the random pick, so no summon is wasted on them.
        var tiles = DSL.CanAddUnit(DSL.SurroundingTiles(start, includeCenter: false, Constant(Const.range)));
        Execute(
            DSL.Spawn(DSL.Owner, DSL.PickRandomly(tiles, GetNumSummons()), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState)), entities);
    }
}

/// <summary>Announces reinforcements, as far from the enemies as possible.</summary>
public sealed class CallGnawerSwarmsAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public int GetNumSummons() => Config.GetNumberConstant(Const.nrOfSummons);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // ActiveTarget is the tile being rated. The average over living enemies decides: distances
        // 2 and 8 give 5, which is less than 6 and 6.
        var distance = DSL.AverageDistance(DSL.ActiveTarget, DSL.Enemies(DSL.Caster, DSL.AllAliveUnits()));
        var tiles = DSL.First(DSL.SortByFormula(DSL.CanAddUnit(DSL.AllTiles()), distance), GetNumSummons());
        // No unit appears in this step; the chosen tiles only get the pending effect, bonded to
        // the caster.
        Execute(AddBondToCaster(EffectType.CallGnawerSwarms_PendingSummon, tiles), entities);
    }
}
