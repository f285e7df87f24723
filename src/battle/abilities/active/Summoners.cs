/*
 * Builds active abilities around one step, a DSL.Spawn of the unit whose id the config holds under
 * Const.unitId. The targeting rules given to the base constructor decide whether a cast is
 * possible; ExecuteBehaviour then composes selectors for tiles and formulas for amounts, and hands
 * the spawn to Execute or ExecuteAtomic with the AbilityEntities of the cast. Selectors and
 * formulas yield tiles or numbers only when evaluated against those entities. In the behaviours of
 * the spawn options DSL.ActiveTarget is the new unit, while DSL.Target stays the target of the
 * cast.
 */
using KalnCore;

namespace KalnBattle;

// Abilities that bring units and do little else. Those in other files have more to them.

/// <summary>Its units come to the enemy's side and attack it at once.</summary>
public sealed class ScarabHiveAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetHasFreeAdjacentTile | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    /// <summary>
    /// An upper limit, not a fixed count: with one free tile beside the enemy one unit comes, with
    /// four still two.
    /// </summary>
    public const int NUM_SUMMONS = 2;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var stateOfParent = DSL.AbilityState(DSL.Parent(DSL.ActiveTarget), AbilityType);
        // The damage effect goes into BehaviourBeforeTriggers and the attack into Behaviour,
        // because the attack needs the effect already in place. The effect gets the state of the
        // unit's parent, looked up through ActiveTarget once the unit exists.
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.First(GetPossibleSpawnTiles(), NUM_SUMMONS), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState) with
                {
                    BehaviourBeforeTriggers = DSL.AddEffect(EffectType.ScarabHive_OverrideDamageProfile, stateOfParent, DSL.ActiveTarget),
                    Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType),
                }),
            entities);
    }

    /// <summary>
    /// The order decides who is cut off: First in ExecuteBehaviour keeps the head of this list, so
    /// the distance to the caster picks the tiles.
    /// </summary>
    private TargetsSelector GetPossibleSpawnTiles() => DSL.SortByDistance(DSL.CanAddUnit(DSL.AdjacentTiles(DSL.Target)), DSL.Caster);
}

/// <summary>Brings a unit with the stats of the caster.</summary>
public sealed class ScarabSummonAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget | TargetingRule.CasterHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    /// <summary>
    /// GetSummonStatFormulas makes one formula per entry, so a stat has to be listed here to be
    /// passed on.
    /// </summary>
    private static readonly StatType[] _inheritedStats =
        [StatType.Health, StatType.FixedArmor, StatType.Attack, StatType.Movement, StatType.NumberOfMembers];

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, GetTargetTile(), Config.GetStringConstant(Const.unitId),
            new() { OverrideStatsFormulas = GetSummonStatFormulas(), Behaviour = DSL.PerformAIAttack(DSL.ActiveTarget) }),
        entities);

    private TargetsSelector GetTargetTile() => DSL.RandomAdjacentFreeTile(DSL.Caster, DSL.One);

    /// <summary>
    /// Reads and writes the Initial part: a caster with 100 initial health and 40 left passes on
    /// 100, so its wounds are not inherited.
    /// </summary>
    private List<StatModifierFormula> GetSummonStatFormulas() =>
        [.. _inheritedStats.Select(stat => new StatModifierFormula(stat, StatPart.Initial, DSL.StatAmount(DSL.Owner, stat, StatPart.Initial)))];
}

/// <summary>Sends more units the more friends have fallen, first to where they can attack the target.</summary>
public sealed class SendInTheNextWaveAbility() : AActiveAbility(
    new(false, TargetingRange.NormalAttack, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.SummonAndAttackTarget)
{
    /// <summary>
    /// The reach is that of the spawned unit, not of the caster.
    /// </summary>
    public TargetsSelector GetPossibleSpawnTiles(ITargetsSelector target) =>
        DSL.CanAddUnit(DSL.SurroundingTiles(target, includeCenter: false, GetSpawnedUnitRange()));

    /// <summary>
    /// Evaluates the same GetSummons formula as the cast, so the number in the text follows the
    /// number of units.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.nrOfSummonsCurrent] = GetSummons(abilityState).Calculate(entities) };

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        BattleQuery.GetSurroundingTiles(targetTiles, GetSpawnedUnitRange(), onlyEmptyOrSteppable: true, onlyWalkable: true, includeCenter: true).Count == 0
            ? TargetingRule.TargetMatchesDynamicRule
            : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.Spawn(
            DSL.Caster, GetSpawnTilesSelector(abilityState), Config.GetStringConstant(Const.unitId),
            SummonOptions(abilityState) with { Behaviour = DSL.UseNormalAttackIfAble(DSL.ActiveTarget, DSL.Target, AbilityType) }),
        entities);

    private TargetsSelector GetSpawnTilesSelector(AbilityState abilityState)
    {
        // Preferred tiles are filled first, and the rest comes from all possible ones. With 4
        // summons and 3 preferred tiles, onPreferred is min(4, 3) = 3 and the second pick takes 4
        // - 3 = 1; with 5 preferred tiles it is 4, and the second pick takes 0.
        var (summons, preferred) = (GetSummons(abilityState), GetPreferredSpawnTiles(DSL.Target));
        var onPreferred = DSL.Min(summons, DSL.Count(preferred));
        return DSL.PickRandomly(preferred, onPreferred) + DSL.PickRandomly(GetPossibleSpawnTiles(DSL.Target), DSL.Subtract(summons, onPreferred));
    }

    private IAmountFormula GetSummons(AbilityState abilityState)
    {
        var fallen = DSL.UnitsWithoutTrait(DSL.Friends(DSL.Owner, DSL.AllDeadUnits(), UnitSelectionType.Any), UnitTrait.Steppable, UnitSelectionType.Any);
        // With 2 summons in the config, 3 fallen friends and a maximum of 4, min(2 + 3, 4) gives
        // 4; with nobody fallen it is 2.
        return DSL.Min(DSL.Sum(Constant(Const.nrOfSummons), DSL.Count(fallen)), Variable(Var.maxSummons, abilityState));
    }

    /// <summary>
    /// Keeps those possible tiles from which the target can be attacked, so that units placed there
    /// can use the normal attack that ExecuteBehaviour gives them.
    /// </summary>
    private TargetsSelector GetPreferredSpawnTiles(ITargetsSelector target) => DSL.AttackTilesForTarget(GetPossibleSpawnTiles(target), target);
    private int GetSpawnedUnitRange() => BattleQuery.GetUnitMaxRange(Config.GetStringConstant(Const.unitId));
}

/// <summary>Once in a battle, units come to a part of the free tiles in the caster's aura.</summary>
public sealed class SpawnShamblorsAbility() : AActiveAbility(
    new(
        true, TargetingRange.CustomRange(GetRange), RangedBool.False,
        TargetingRule.AddCasterIfAtLeastOneFreeTileInRange | TargetingRule.TargetIsCaster),
    AbilityAttackType.SummonAndAttackTarget)
{
    /// <summary>
    /// Asks the aura effect for its range, so that targeting, text and spawn area follow the aura
    /// when it changes.
    /// </summary>
    private static int GetRange(IEntity owner) => ContagionsOfOshpel_ArmorReduction_Effect.CalculateRange(owner);

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) =>
        new() { [AbilityLocaParamType.rangeCurrent] = GetRange(entities.Owner) };

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var tiles = DSL.CanAddUnit(DSL.SurroundingTiles(DSL.Owner, includeCenter: false, GetRange(entities.Owner)));
        // Counted once and held as a number, so both ends of the random range below rest on the
        // same count.
        var count = DSL.Direct(tiles.Count(entities));
        // The chances are percentages of the free tiles. With 7 tiles and chances of 20 and 40 the
        // draw lies between 140 and 280, and dividing by 100 and rounding up gives 2 or 3 units.
        // Dividing last means rounding once only.
        var amount = DSL.Divide(
            DSL.RandomAmount(DSL.Multiply(Variable(Var.chance, abilityState), count), DSL.Multiply(Variable(Var.chance_2, abilityState), count)),
            DSL.OneHundred, RoundingRule.Ceil);
        Execute(
            DSL.Spawn(
                DSL.Owner, DSL.PickRandomly(tiles, amount), Config.GetStringConstant(Const.unitId),
                SummonOptions(abilityState) with { Behaviour = DSL.PerformAIAttackFromCurrentPosition(DSL.ActiveTarget) }),
            entities);
    }
}

/// <summary>A brood that spreads from the caster to tiles next to each other.</summary>
public sealed class SpawnSkitterlingsAbility() : AActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    public int GetMaxSummons() => Config.GetNumberConstant(Const.maxSummons);
    public TargetsSelector GetEmptyAdjacentTiles(ITargetsSelector target) => DSL.CanAddUnit(DSL.AdjacentTiles(target));

    /// <summary>The one with the most room around it.</summary>
    public TargetsSelector GetStartingTileSelector() => DSL.Cache(
        DSL.First(DSL.SortByFormula(GetEmptyAdjacentTiles(DSL.Caster), DSL.Count(GetEmptyAdjacentTiles(DSL.ActiveTarget))), 1));

    /// <summary>
    /// The start tile takes the first unit, and the chain is allowed GetMaxSummons() - 1 more: a
    /// maximum of 6 means 1 + 5. Its steps go through GetEmptyAdjacentTiles, which ties new tiles
    /// to earlier ones.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => ExecuteAtomic(
        DSL.ChainSpawnBehaviour(
            GetStartingTileSelector(), GetEmptyAdjacentTiles,
            DSL.Spawn(DSL.Caster, DSL.ActiveTarget, Config.GetStringConstant(Const.unitId), SummonOptions(abilityState)), DSL.Direct(GetMaxSummons() - 1),
            chainOptions: new() { CanRepeatTarget = true, CanRepeatSameTargetDirectly = true }),
        entities, GroupType.SpawnSkitterlings_Spawn);
}

/// <summary>Puts a mine anywhere but next to an enemy.</summary>
public sealed class SporeMineLauncherAbility() : AActiveAbility(
    new(
        false, TargetingRange.WholeBoard, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFree | TargetingRule.AllowObscuredTarget
        | TargetingRule.AllowNullCasterTile | TargetingRule.TargetIsNotAdjacentToEnemy),
    AbilityAttackType.Others)
{
    public string GetSummonId() => Config.GetStringConstant(Const.unitId);

    /// <summary>
    /// A tile that counts as free can still hold a steppable unit, and one that belongs to an enemy
    /// rules the tile out. A null target, or a friend's steppable unit, passes this check.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target != null && target.GetSteppableUnit(State, out var unit) && unit.IsEnemy(caster, State)
            ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var options = SpawnUnitOptions.WithStatsFromConfig(
            Config, abilityState, DSL.Direct(abilityState.Level.GetValue()), DSL.Direct(abilityState.VariableMultiplierPercentage));
        Execute(DSL.Spawn(DSL.Caster, DSL.Target, GetSummonId(), options), entities);
    }
}

/// <summary>Calls guards, and lets units under its command act.</summary>
public sealed class SupremeCommanderAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget | TargetingRule.CasterHasFreeAdjacentTile),
    AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The two modifications work differently. For the summons it is added, so 2 and 1 give 3.
        // For the range it replaces the config value unless it is 0, so a config of 2 and a
        // modification of 3 give 3, not 5.
        int summons = Config.GetNumberConstant(Const.nrOfSummons) + entities.Caster.GetAbilityStatModification(Const.nrOfSummons);
        int otherRange = entities.Caster.GetAbilityStatModification(Const.range);
        int range = otherRange != 0 ? otherRange : Config.GetNumberConstant(Const.range);
        // The spawn is executed on its own before the command, so the new guards are on the board
        // when those who act are chosen.
        ExecuteAtomic(
            DSL.Spawn(
                DSL.Caster, DSL.RandomAdjacentFreeTile(DSL.Caster, DSL.Direct(summons)), Config.GetStringConstant(Const.unitId),
                SummonOptions(abilityState)),
            entities, GroupType.SupremeCommander_Spawn);
        // To act, a friend needs both a place in range and its id in the config list. A list that
        // is null there becomes an empty one.
        var commanded = DSL.UnitsWithIds(
            DSL.SurroundingFriends(DSL.Caster, DSL.CasterTile, range, unique: true), Config.GetStringArrayConstant(Const.affectedUnitIds) ?? []);
        Execute(DSL.PerformAIAction(commanded, actAsAGroup: true, forced: true), entities);
    }
}
