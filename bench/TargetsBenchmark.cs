/*
 * Times how an archer's targets are found, from its own tile, from other tiles and through a
 * cache. Run starts a battle of ten units, then sets up an AttackQuery of its own beside the
 * battle's, which knows a single ability: Shot, handed out by OneAbility. The same questions then
 * go to that query, to the cache around it and to the bare targeting rules, so that the lines show
 * what each layer costs.
 */
using KalnBattle;
using KalnBattle.Tests;
using KalnCore;

namespace Kaln.Bench;

/// <summary>Whom an archer can target among ten units: the question that the computer player asks most.</summary>
public sealed class TargetsBenchmark : IBenchmark
{
    /// <summary>
    /// Shot is initialised under this type, and all questions name it.
    /// </summary>
    private const ActiveAbilityType Shoot = ActiveAbilityType.Brem_NormalAttack;

    private int _result;

    public string Name => "targets";

    public void Run(Meter meter)
    {
        var battle = new Battle();
        // Set before Start, so that the battle begins with it.
        battle.Configuration.Targeting.EnableObscuringTerrain = true;
        var archer = battle.Add(Battle.You, 4, 2, unit => unit.Weapons = [new() { Hits = 1, Range = 3 }]);
        // Columns 0, 2, 4, 6 and 8 each get an enemy in row 6. Column 4 gets no second unit of
        // yours, as the archer is there. That makes 1 + 4 + 5 = 10 units.
        for (int column = 0; column < 9; column += 2)
        {
            if (column != 4) battle.Add(Battle.You, column, 1);
            battle.Add(Battle.Foe, column, 6);
        }
        battle.Start();
        var runner = battle.Runner;
        var query = new AttackQuery(battle.State, new NullLogger(), true);
        var ability = new Shot();
        // The query needs the ability and the ability needs the query. So the ability is created
        // empty, given to the query, and only then initialised with it. Both steps have to come
        // before the first question.
        query.Initialize(new OneAbility(ability), null!, runner.OperationProcessor);
        ability.Init(
            Shoot, battle.State, runner.InternalBattleQuery, query, null!, battle.DSL, runner.MovementQuery, runner.TargetingQuery, runner.EffectsQuery,
            runner.OperationProcessor, new NullLogger());
        // It wraps the same query, so its lines can be compared with "from elsewhere", which asks
        // about the same position.
        var cached = new CachedAttackQuery(query);
        var unit = archer.Entity;
        // This enemy is four rows from the archer, whose weapon has a range of 3, but only two
        // rows from the other position at (4, 4).
        IEntity tile = unit.GetMainTile(battle.State)!, enemy = battle.Tile(4, 6).GetUnit(battle.State)!;
        UnitPosition here = new(tile), there = new(battle.Tile(4, 4));
        // Found once beforehand, so the search for positions isn't part of the time.
        var positions = runner.MovementQuery.GetMovablePositionsFor(unit);

        meter.Measure("from here", count => { for (int i = 0; i < count; i++) _result += query.GetValidTargets(unit, here, Shoot).AllTargets.Count; });
        meter.Measure("from elsewhere", count => { for (int i = 0; i < count; i++) _result += query.GetValidTargets(unit, there, Shoot).AllTargets.Count; });
        meter.Measure("one target from elsewhere", count => { for (int i = 0; i < count; i++) _result += query.IsValidTarget(unit, there, enemy, Shoot) ? 1 : 0; });
        meter.Measure($"from all {positions.Count} positions", count => { for (int i = 0; i < count; i++) _result += query.GetValidTargets(unit, positions, Shoot).AllTargets.Count; });
        meter.Measure("remembered, a copy", count => { for (int i = 0; i < count; i++) _result += cached.GetValidTargets(unit, there, Shoot).AllTargets.Count; });
        meter.Measure("remembered, any", count => { for (int i = 0; i < count; i++) _result += cached.HasValidTargets(unit, there, Shoot) ? 1 : 0; });
        // Goes straight to the targeting rules with the options of Shot, so the difference to
        // "from here" is what AttackQuery adds.
        meter.Measure("rules alone", count => { for (int i = 0; i < count; i++) _result += runner.TargetingQuery.GetValidTargets(unit, here, ability.TargetingOptions, false).AllTargets.Count; });
        meter.Measure("tiles in range", count => { for (int i = 0; i < count; i++) _result += query.GetAllTilesInNormalAttackRange(unit, here).Count; });
    }

    /// <summary>
    /// Only its targeting options matter here. No attack is carried out, so the behaviour can be
    /// empty.
    /// </summary>
    private sealed class Shot() : AActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
    {
        protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) { }
    }

    /// <summary>
    /// Returns the same ability whatever type is asked for, so a wrong type wouldn't be noticed
    /// here. Triggered abilities don't exist for it.
    /// </summary>
    private sealed class OneAbility(IActiveAbility ability) : IAbilitiesDatabase
    {
        public void Init(
            AbilitiesConfiguration configurationAbilities, DSLFactory dsl, IOperationProcessor operationProcessor, IKalnLogger logger,
            IAttackQuery attackQuery, IMovementQuery movementQuery, IBattleQuery battleQuery, ITargetingQuery targetingQuery, IEffectsQuery effectsQuery) { }
        public IActiveAbility GetActive(ActiveAbilityType abilityType) => ability;
        public List<ITriggeredAbility> GetTriggered(TriggeredAbilityType abilityType) => [];
        public List<ITriggeredAbility> GetTriggered(TriggeredAbilityConfigId configId) => [];
        public AbilityConfiguration GetConfig(ActiveAbilityType abilityType) => ability.Config;
        public AbilityConfiguration GetConfig(TriggeredAbilityType abilityType) => ability.Config;
    }
}
