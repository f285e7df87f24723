/*
 * Checks what BattleStatisticQuery reads out of a battle state: lineups, health, deaths, summons,
 * ability use, damage, defeats and which units a filter matches. The constructor sets up a human
 * player with a hero and a summon and a foe with one hero, then puts an uncached query over that
 * state. The tests write straight into the components and ask the query, so no battle is run.
 * Query and board share one state, so the order of writes and questions within a test matters.
 * xUnit builds a new instance per test, which keeps these changes from carrying over.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class BattleStatisticQueryTests
{
    private readonly TestBoard _board = new();
    private readonly IEntity _you, _foe, _hero, _summon, _enemy;
    private readonly BattleStatisticQuery _query;
    private readonly Fake _logger;
    /// <summary>
    /// Next free column in row 1 for the units that Come adds; it goes up with each of them so that
    /// no two are put on the same tile.
    /// </summary>
    private int _column;

    /// <summary>
    /// The foe is added before the human player, so a query that simply took the first player as
    /// "you" would give the wrong lineup. Hero needs its player to exist, and the query is built
    /// last, over the finished state.
    /// </summary>
    public BattleStatisticQueryTests()
    {
        _foe = _board.AddPlayer(TeamId.Team2_DefaultEnemy);
        _you = _board.AddPlayer(TeamId.Team1_Default, PlayerType.Human);
        _hero = Hero(_you, "hero", 0);
        _summon = _board.AddUnit(_you, _board.Tile(1, 0));
        _summon.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Summon);
        // The link from parent to child is written by hand, since AddUnit is not told who called
        // the unit. The damage test relies on it to credit the hero with what the summon dealt.
        _hero.GetComponent<ParentComponent>().ChildrenIds.Add(_summon.Id);
        _enemy = Hero(_foe, "enemy", 2);
        _query = Query(useCache: false, out _logger);
    }

    /// <summary>
    /// Builds a query over the shared state with a configuration that knows no units, so the
    /// answers have to come from the entities. The fake logger is handed out for tests that count
    /// what is reported.
    /// </summary>
    private BattleStatisticQuery Query(bool useCache, out Fake logger)
    {
        var configuration = Fake.Of<IBattleConfigSource>(out var stub);
        stub["GetUnits"] = _ => new List<UnitConfiguration>();
        return new(_board.State, configuration, Fake.Of<IKalnLogger>(out logger), GameMode.PvP, useCache);
    }

    /// <summary>
    /// Sets the same id on both the entity and the unit component, and the answers are compared
    /// with that string. The Hero trait is what separates these units from the guard and the summon
    /// in the lineups.
    /// </summary>
    private IEntity Hero(IEntity player, string id, int column)
    {
        var hero = _board.AddUnit(player, _board.Tile(column, 0));
        hero.GetComponent<EntityComponent>().Id = id;
        hero.GetComponent<UnitComponent>().Id = id;
        hero.GetComponent<UnitComponent>().Traits.Add(UnitTrait.Hero);
        return hero;
    }

    /// <summary>
    /// Writes a hit into the attacker's own record instead of carrying out an attack. Damage totals
    /// add health and armor, so 5 and 3 count as 8; the damage is Physical with a Flame profile,
    /// which the filters below depend on.
    /// </summary>
    private static void Hit(IEntity attacker, IEntity target, int health, int armor, bool crit = false, bool ability = false, bool overkill = false) =>
        attacker.GetBaseUnitComponent()!.AddActionOverUnit(
            target.Id, false, DamageType.Physical, DamageProfileType.Flame, ability, crit, health, armor, 0, 0, overkill);

    [Fact]
    public void DeadHeroesStayInTheLineup()
    {
        var second = Hero(_you, "second", 3);
        // No health left is what makes this hero dead: it drops out of the living and counts as
        // one death, but keeps its place in the lineup.
        second.GetComponent<HealthComponent>().RemainingValue = 0;
        // With 2 of 3 health left the percentage is 200 / 3, cut down to 66 and not rounded up to
        // 67.
        _hero.GetComponent<HealthComponent>().Initialize(3);
        _hero.GetComponent<HealthComponent>().RemainingValue = 2;

        Assert.Equal(["hero", "second"], _query.GetLineupOfPlayer());
        Assert.Equal(["hero"], _query.GetAliveMainUnitIdsOfPlayer(includeMachines: true));
        Assert.Equal(1, _query.GetAmountOfMainUnitsDeadOfPlayer());
        Assert.Equal(1, _query.GetAmountOfSummonedUnitsAndMachinesOfPlayer());
        Assert.Equal([new("hero", 66), new("second", 0)], _query.GetMainUnitsHealthPct());
        // More health than the maximum of 3 is reported as 3, so the answer is capped.
        _hero.GetComponent<HealthComponent>().RemainingValue = 5;
        Assert.Equal([new("hero", 3), new("second", 0)], _query.GetMainUnitsHealth());

        // A unit without the Hero trait on the enemy side shows that the two flags work
        // separately: the guard is listed among theirs, while the summon is left out of yours. The
        // dead second hero is still listed.
        var guard = _board.AddUnit(_foe, _board.Tile(0, 1));
        _query.PutPlayerAndEnemyUnits(out var yours, out var theirs, out _, out _, playerUnitsIncludeNonHeroes: false, enemyUnitsIncludeNonHeroes: true);
        Assert.Equal([_hero, second], yours);
        Assert.Equal([_enemy, guard], theirs);

        var machine = Blueprints.Machine(_board.NextId());
        (machine.GetComponent<MachineComponent>().Id, machine.GetComponent<OwnerComponent>().PlayerEntityId) = ("machine", _you.Id);
        // The machine goes into the state directly, so its id and owner have to be set before. It
        // is listed after the heroes, and the summon does not appear in this lineup although the
        // name speaks of units.
        _board.State.Add(machine);
        Assert.Equal(["hero", "second", "machine"], _query.GetLineupWithUnitsAndMachinesOfPlayer());
    }

    /// <summary>Whether or not their kind is one that is only ever called.</summary>
    [Fact]
    public void WhoeverTheHeroesCalledWasSummoned()
    {
        // Adds one to the summon from the constructor, which makes 2. The new unit has no Summon
        // trait, so it counts through its spawn source and its parent, the hero.
        Come(SpawnSource.Ability, _hero);
        Assert.Equal(2, _query.GetAmountOfSummonedUnitsAndMachinesOfPlayer());
        // A rule of the battle sent somebody, a hero has a new form, and one came with the others.
        Come(SpawnSource.Ability, _you);
        Come(SpawnSource.Replace, _hero);
        Come(SpawnSource.InitialOperations, null);
        Assert.Equal(2, _query.GetAmountOfSummonedUnitsAndMachinesOfPlayer());

        // Adds a unit that differs from the others in its spawn source and parent. No parent is
        // written as NO_ENTITY, and the parent's list of children is left untouched.
        void Come(SpawnSource source, IEntity? parent)
        {
            var unit = _board.AddUnit(_you, _board.Tile(_column++, 1));
            unit.GetComponent<UnitComponent>().SpawnSource = source;
            unit.GetComponent<ChildComponent>().ParentId = parent?.Id ?? EntityId.NO_ENTITY;
        }
    }

    [Fact]
    public void AFinishedBattleIsListedOnce()
    {
        // The cached query has to be asked once before the late hero arrives. It then repeats its
        // first answer of one hero, while the uncached query over the same state finds two.
        var finished = Query(useCache: true, out _);
        Assert.Single(finished.GetLineupOfPlayer());
        Hero(_you, "late", 3);
        Assert.Single(finished.GetLineupOfPlayer());
        Assert.Equal(2, _query.GetLineupOfPlayer().Count);
    }

    [Fact]
    public void OfAUnitTheFirstAbilityCounts()
    {
        var abilities = _hero.GetComponent<ActiveAbilityComponent>();
        // The numbers are chosen so that each way of counting gives another result: 9 for the
        // normal attack, 2 for the first ability after it, 5 for both abilities and 14 for all
        // three. The expected 2 shows that the normal attack is passed over and the count stops at
        // the first ability.
        foreach (var (type, uses) in new[] { (ActiveAbilityType.NormalAttack, 9), (ActiveAbilityType.Klunkbomb, 2), (ActiveAbilityType.HammerOfWrath, 3) })
        {
            abilities.Add(type, new(1));
            abilities.Abilities[type].TotalUsageCount = uses;
        }
        Assert.Equal(2, _query.GetAmountOfAbilitiesUsedByUnitsAndMachines(null));
        Assert.Equal([2], _query.GetUsedAbilitiesPerUnit(_you.Id)["hero"]);
    }

    [Fact]
    public void DamageOfSummonsCountsForTheirHero()
    {
        // The hero's hit is worth 8 and the summon's 10, so a total tells whose damage was
        // counted: 18 for both, 8 or 10 for one of them. Each filter below picks out one of the
        // two by a flag that the other hit lacks, or both by what they share.
        Hit(_hero, _enemy, 5, 3, crit: true, overkill: true);
        Hit(_summon, _enemy, 10, 0, ability: true);
        var all = DamageEventFilters.Default;
        Assert.Equal(18, _query.GetTotalDamageDealtByUnitsAndMachines(all));
        Assert.Equal(18, _query.GetTotalDamageDealtByUnitsAndMachines(all with { FilterOption = FilterOptions.IncludeAllUnitsAndMachinesOfPlayer }));
        // Without the filter options the summon's 10 is dropped and the hero's 8 remains, so it is
        // the default options that bring in the summon's damage.
        Assert.Equal(8, _query.GetTotalDamageDealtByUnitsAndMachines(all with { FilterOption = FilterOptions.None }));
        Assert.Equal(8, _query.GetTotalDamageDealtByUnitsAndMachines(all with { DamageFilter = new CriticalDamageFilter() }));
        Assert.Equal(10, _query.GetTotalDamageDealtByUnitsAndMachines(all with { DamageFilter = new AbilityDamageFilter() }));
        Assert.Equal(18, _query.GetTotalDamageDealtByUnitsAndMachines(all with { DamageFilter = new DamageProfileTypeFilter(DamageProfileType.Flame) }));
        Assert.Equal(0, _query.GetTotalDamageDealtByUnitsAndMachines(all with { DamageFilter = new DamageTypeFilter(DamageType.Magical) }));
        // The target filter looks at who was hit, and the enemy has no Boss trait, so nothing is
        // left to add up.
        Assert.Equal(0, _query.GetTotalDamageDealtByUnitsAndMachines(all with { TargetFilters = [new UnitWithTraitFilter(UnitTrait.Boss)] }));
        Assert.Equal((2, 1), (_query.GetTotalHitsDealtByUnitsAndMachines(all), _query.GetTotalOverKillsDealtByUnitsAndMachines()));
        // Both hits were Physical, yet the expected number of hits is 0 once this damage filter is
        // set. Do not take the number of hits to follow the same filters as the damage total.
        Assert.Equal(0, _query.GetTotalHitsDealtByUnitsAndMachines(all with { DamageFilter = new DamageTypeFilter(DamageType.Physical) }));

        // When only the summon matches, its damage is found, but none of its hits.
        var summons = all with { AttackerFilters = [new UnitWithTraitFilter(UnitTrait.Summon)] };
        Assert.Equal((10, 0), (_query.GetTotalDamageDealtByUnitsAndMachines(summons), _query.GetTotalHitsDealtByUnitsAndMachines(summons)));
    }

    [Fact]
    public void DefeatsAreToldByWhoAndHow()
    {
        var component = _enemy.GetComponent<UnitComponent>();
        // The enemy has neither a death on record nor the mark of having died, so nothing is
        // counted yet.
        Assert.Equal(0, _query.GetDefeatedUnitsCount());
        // Two circumstances name different killers, the hero from elevation 1 and the enemy
        // itself. A filter passes when one of them fits, so the hero's entry is enough for Team1.
        component.DeathCircumstances.Add(new() { Unit = _hero.Id, AttackerElevation = 1 });
        component.DeathCircumstances.Add(new() { Unit = _enemy.Id });
        // This mark makes the unit count as defeated although its health is left as it was.
        _enemy.GetComponent<HealthComponent>().HasDiedOnce = true;
        // It came back: any of its killers counts.
        Assert.Equal(["enemy"], _query.GetIdsOfDefeatedUnits(new UnitFromTeamsFilter { PossibleTeamIds = [TeamId.Team1_Default] }));
        Assert.Equal(0, _query.GetDefeatedUnitsCount(new UnitFromTeamsFilter { PossibleTeamIds = [TeamId.Team3] }));
        // Who is no longer there counts as the environment.
        UnitFromTeamsFilter byNobody = new() { PossibleTeamIds = [TeamId.Environment] };
        // Both killers recorded so far are still in the state, so neither is taken for the
        // environment.
        Assert.Equal(0, _query.GetDefeatedUnitsCount(byNobody));
        // No entity has the id 999, so its team cannot be looked up and the defeat falls to the
        // environment.
        component.DeathCircumstances.Add(new() { Unit = (EntityId)999 });
        Assert.Equal(1, _query.GetDefeatedUnitsCount(byNobody));
        Assert.Equal(1, _query.GetAmountOfUnitsDefeatedByUnitsAndMachines([new DefeatFromHigherElevationFilter()]));
        // None of the circumstances sets a damage profile, so asking for Physical finds no defeat.
        Assert.Equal(0, _query.GetAmountOfUnitsDefeatedByUnitsAndMachines([new DefeatByDamageProfileFilter(DamageProfileType.Physical)]));
    }

    /// <summary>The hero is the only one of whom each is true.</summary>
    [Fact]
    public void QuestsTellTheHeroFromTheEnemy()
    {
        // Gives the two units opposite values for everything the filters below look at. A value
        // they shared would make a filter answer the same for both and fail the test.
        foreach (var (unit, isHero) in ((IEntity, bool)[])[(_hero, true), (_enemy, false)])
        {
            var it = unit.GetComponent<UnitComponent>();
            (it.Class, it.Affinity, it.Faction, it.QuestUnitId) = isHero ? (UnitClass.MAG, UnitAffinity.Red, "Vuo", "wanted") : (UnitClass.ROG, UnitAffinity.Blue, "Grukks", "other");
            it.Traits.Add(isHero ? UnitTrait.Flying : UnitTrait.Mechanical);
            unit.GetComponent<WeaponsComponent>().Weapons = [new() { DamageProfileType = isHero ? DamageProfileType.Flame : DamageProfileType.Acid }];
        }
        // Each filter has to accept the hero and reject the enemy, so one that lets everybody
        // through fails as well. The type name is part of the compared tuple so that a failure
        // shows which filter it was.
        foreach (var filter in (IUnitFilter[])
            [
                new UnitFromPlayersFilter([_you.GetComponent<PlayerComponent>().PlayerId]), new UnitNotFromPlayersFilter { DisallowedPlayerIds = [_foe.GetComponent<PlayerComponent>().PlayerId] },
                new UnitFromTeamsFilter { PossibleTeamIds = [TeamId.Team1_Default] }, new UnitNotFromTeamsFilter { DisallowedTeamIds = [TeamId.Team2_DefaultEnemy] }, new UnitWithAffinityFilter(UnitAffinity.Red),
                new UnitWithClassFilter(UnitClass.MAG), new UnitWithQuestUnitIdFilter("wanted"), new UnitWithTraitFilter(UnitTrait.Flying), new UnitWithoutTraitFilter(UnitTrait.Mechanical), new UnitWithFactionTraitFilter(UnitTrait.Flying),
                new UnitWithFactionFilter("Vuo"), new UnitWithDamageProfileFilter(DamageProfileType.Flame, useUnitConfigInsteadOfUnitEntity: false),
            ])
            Assert.Equal((filter.GetType().Name, true, false), (filter.GetType().Name, _query.UnitMatches(_hero, filter), _query.UnitMatches(_enemy, filter)));
        // Of several all have to be true.
        Assert.False(_query.UnitMatches(_hero, [new UnitWithFactionFilter("Vuo"), new UnitWithClassFilter(UnitClass.ROG)]));
    }

    [Fact]
    public void FiltersOfTheProgressionAreReportedAndMatch()
    {
        var errors = 0;
        // Counts every call on the logger that the constructor's query was given, so it has to be
        // set before the first question.
        _logger.Called = (_, _) => errors++;
        Assert.True(_query.UnitMatches(_hero, [new UnitAtMinimumRankFilter(3), new UnitOrMachineFilter(UnitFilterTarget.Unit)]));
        Assert.False(_query.UnitMatches(_hero, [new UnitOrMachineFilter(UnitFilterTarget.Machine)]));
        // The hero was given no Acid weapon here and the configuration lists no units, yet the
        // filter matches when it is told to use the unit's configuration.
        Assert.True(_query.UnitMatches(_hero, [new UnitWithDamageProfileFilter(DamageProfileType.Acid, useUnitConfigInsteadOfUnitEntity: true)]));
        // A missing unit stands for the environment, the same rule as for killers who are gone.
        Assert.True(_query.UnitMatches((IEntity?)null, new UnitFromTeamsFilter { PossibleTeamIds = [TeamId.Environment] }));
        // All the questions above together are expected to report a single time.
        Assert.Equal(1, errors);
    }
}
