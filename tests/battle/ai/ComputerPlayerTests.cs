/*
 * Checks what the computer player decides, in whole battles and in single turns, and that its
 * decisions can be repeated from a seed or a recording. The usual path is to build a Battle, hand
 * a side to the computer with LetComputerPlay, place units by column and row, call Start, wound
 * units with Strike, and let PlayTurn return the messages that the computer sent. The assertions
 * then read those messages or the places and health that are left. Some tests go around PlayTurn
 * and drive the operation processor, the AI control or an action generator themselves.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

public class ComputerPlayerTests
{
    [Fact]
    public void TheComputerPlaysWholeBattlesThatRepeatExactly()
    {
        var battle = ComputerBattle.Create(seed: 1);
        battle.Play();
        Assert.True(battle.State.IsMatchFinished());
        Assert.Equal(BattleWinnerReason.WonMatch, battle.State.GetMatch().EndReason);

        var again = ComputerBattle.Create(seed: 1);
        again.Play();
        Assert.Equal(battle.Snapshot(), again.Snapshot());

        // The recording is played by a new runner, and the state that comes out is written as JSON
        // to be compared with the snapshot. The recording therefore has to hold whatever the
        // outcome depended on.
        var replay = new ReplayRunner(new NullLogger(), battle.Runner.GetRecordedReplay()!, null, maxAiRuns: 100);
        replay.RunAllSteps(runSimulationRequests: false, runRemainingAi: true);
        Assert.Equal(battle.Snapshot(), MatchStateJson.Write(replay.GetState()));
    }

    [Fact, Trait("Category", "Slow"), Trait("Seconds", "20")]
    public void NoMixOfAbilitiesStopsTheComputer()
    {
        SortedSet<string> failures = [];
        for (int seed = 0; seed < 100; seed++)
        {
            try
            {
                ComputerBattle.CreateWithAbilities(seed).Play();
            }
            catch (Exception e)
            {
                // The seed at the end is what rebuilds the failing battle with
                // CreateWithAbilities. It also keeps two battles with the same error apart, since
                // a set would otherwise hold their text once.
                failures.Add($"{e.GetType().Name}: {e.Message} {e.StackTrace?.Split('\n')[0].Trim()} (battle {seed})");
            }
        }
        Assert.True(failures.Count == 0, string.Join("\n", failures));
    }

    /// <summary>The choices of a person's helper come from a generator of its own, so they are recorded like the person's.</summary>
    [Theory]
    [InlineData(PlayerType.Human, true)]
    [InlineData(PlayerType.HumanAI, false)]
    [InlineData(PlayerType.HumanAI, true)]
    [InlineData(PlayerType.AI, true)]
    public void ABattleRepeatsFromItsRecordingWhoeverTheComputerPlaysFor(PlayerType type, bool randomize)
    {
        var battle = ComputerBattle.Create(seed: 2);
        battle.LetComputerPlay(Battle.You, type);
        battle.Configuration.RandomizeAiInput = randomize;
        battle.Play();
        Assert.True(battle.State.IsMatchFinished());
        var replay = new ReplayRunner(new NullLogger(), battle.Runner.GetRecordedReplay()!, null, maxAiRuns: 100);
        replay.RunAllSteps(runSimulationRequests: false, runRemainingAi: true);
        Assert.Equal(battle.Snapshot(), MatchStateJson.Write(replay.GetState()));
    }

    [Fact]
    public void SummonsActFirstAndBossesLastAndTheConfiguredOrderDecidesBetweenOthers()
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        battle.Configuration.Turn.UnitsOfTurnAbility = null;
        // These weights replace the default ones. Each tile of distance to the closest enemy costs
        // 100, so every unit has a reason to move and shows up in the list of moves. The 5 for
        // Flying is what sets the bird before the soldier, who was added earlier.
        battle.Configuration.Utilities[UtilityConfigCollectionType.Default] = new()
        {
            [UtilityType.MinDistanceToClosestEnemy] = new() { ["PerTileDistance"] = -100 },
            [UtilityType.UnitOrder] = new() { [nameof(UnitTrait.Flying)] = 5 },
        };
        var boss = battle.Add(Battle.You, 0, 0);
        var soldier = battle.Add(Battle.You, 2, 0);
        var bird = battle.Add(Battle.You, 4, 0, unit => unit.Traits.Add(UnitTrait.Flying));
        var summon = battle.Add(Battle.You, 6, 0, unit => unit.Traits.Add(UnitTrait.Summon));
        battle.Add(Battle.Foe, 4, 8);
        boss.Entity.GetComponent<UnitComponent>().IsBoss = true;
        // The units were added as boss, soldier, bird and summon and are expected the other way
        // round, so a computer that went by the order of adding would fail. No weight above
        // mentions summons or bosses; their places at the two ends do not come from the
        // configuration.
        Assert.Equal([summon.Id, bird.Id, soldier.Id, boss.Id], battle.PlayTurn().OfType<MoveUnitMessage>().Select(move => move.UnitId));
    }

    /// <summary>Those who wait could strike down to row 3.</summary>
    [Theory]
    [InlineData(0, 2, false, "2 3 2")]
    [InlineData(0, 2, true, "3 2 2")]
    [InlineData(5, 2, false, "3 3 3")]
    [InlineData(999, 2, false, "3 3")] // one has fallen, and the others are whole
    [InlineData(0, 0, false, "3 3 3")]
    public void BeforeTheFirstBlowOnlyTheHardiestEnemyComesWithinReach(int blow, int turnsToWait, bool isWorthMoreAmongOthers, string rows)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        battle.Configuration.Utilities[UtilityConfigCollectionType.Default][UtilityType.FirstBlow]["Turns"] = turnsToWait;
        // The middle unit's 200 health makes it the one to go ahead, which gives "2 3 2". With
        // FirstAmongTraitors it is kept back in spite of its health, and the unit at column 2 goes
        // instead, which gives "3 2 2".
        List<Piece> enemies = [battle.Add(Battle.You, 2, 0), battle.Add(Battle.You, 4, 0, unit =>
        {
            unit.Health = 200;
            if (isWorthMoreAmongOthers) unit.PassiveAbilities = [TriggeredAbilityType.FirstAmongTraitors];
        }), battle.Add(Battle.You, 6, 0)];
        for (int column = 2; column <= 6; column += 2) battle.Add(Battle.Foe, column, 7, unit => unit.Damage = 60);
        battle.Start();
        // The unit strikes itself, and even that ends the waiting: after 5 damage all three go to
        // row 3. A blow of 999 kills it, so the list of rows below has two entries instead of
        // three.
        if (blow > 0) battle.Strike(enemies[0], enemies[0], blow);
        battle.PlayTurn();
        Assert.Equal(rows, string.Join(' ', enemies.Where(enemy => enemy.IsAlive).Select(enemy => enemy.Place.Split('/')[1])));
    }

    /// <summary>People choose whom they draft while the computer leads the others.</summary>
    [Fact]
    public void NobodyIsLedOntoTheTileThatADraftWaitsFor()
    {
        // The first run finds the tile that the friend takes when nothing is reserved, and the
        // second reserves just that tile. So the test does not depend on which tile the computer
        // likes best.
        var place = LeadOne(null);
        Assert.NotEqual(place, LeadOne(place));

        static string LeadOne(string? reserved)
        {
            var battle = new Battle().Define("late");
            battle.LetComputerPlay(Battle.You, PlayerType.Human);
            var friend = battle.Add(Battle.You, 4, 0);
            battle.Add(Battle.Foe, 4, 8);
            battle.Start();
            if (reserved?.Split('/') is [var column, var row])
            {
                // Nobody stands on the reserved tile yet, so the pending draft alone has to keep
                // the friend away from it. Index 0 means the "late" unit made available next.
                var drafting = battle.Player(Battle.You).GetComponent<DraftingComponent>();
                drafting.AddUnitAvailableForDrafting("late");
                (drafting.PendingDraftingUnitIndices, drafting.CurrentDraftingMode, drafting.PendingDraftingTileId) = ([0], DraftMode.Standard, battle.Tile(int.Parse(column), int.Parse(row)).Id);
            }
            var steps = battle.Runner.AiControl.RunComputerActionsForPlayer(battle.Player(Battle.You).Id);
            // The computer acts step by step as the enumerator is advanced. The loop stops as soon
            // as the friend has left 4/0, or when no steps are left, in which case the answer is
            // "4/0".
            while (friend.Place == "4/0" && steps.MoveNext()) { }
            return friend.Place;
        }
    }

    /// <summary>Blows have fallen, and the foe could strike down to row 3.</summary>
    [Theory]
    [InlineData(3, true, 2)]
    [InlineData(0, true, 3)]
    [InlineData(3, false, 3)]
    public void WhoHatchesAndCanShootStaysBehindOthersForSomeTurns(int turns, bool hasFriend, int row)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        // With 3 turns and a friend alive the nurse stops at row 2, one row short of the foe's
        // reach. With 0, or with nobody to stay behind, it goes on to row 3. The friend at 0/0
        // need not stand in front of it.
        battle.Configuration.Utilities[UtilityConfigCollectionType.Default][UtilityType.FirstBlow]["Behind"] = turns;
        var nurse = battle.Add(Battle.You, 4, 0, unit => (unit.Traits, unit.ActiveAbilities, unit.Weapons) = ([UnitTrait.Ranged], [ActiveAbilityType.HatchTadpoles], [new() { Hits = 1, Range = 2 }]));
        if (hasFriend) battle.Add(Battle.You, 0, 0);
        var foe = battle.Add(Battle.Foe, 4, 7, unit => unit.Damage = 60);
        battle.Start();
        // Without this blow the waiting before the first blow could hold the nurse back too, and
        // the result would not show what "Behind" does.
        battle.Strike(foe, nurse, 5);
        battle.PlayTurn();
        Assert.Equal(row, int.Parse(nurse.Place.Split('/')[1]));
    }

    [Fact]
    public void HealersHelpWhoeverGainsMost()
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        battle.Add(Battle.You, 4, 4, unit =>
        {
            unit.ActiveAbilities = [ActiveAbilityType.Heal];
            unit.Damage = 30;
        });
        Piece scratched = battle.Add(Battle.You, 4, 3), wounded = battle.Add(Battle.You, 4, 5);
        battle.Add(Battle.Foe, 0, 8);
        battle.Start();
        // The healer stands between the two and restores as much as its Damage, 30. The scratched
        // unit at 95 could gain 5, while the wounded one at 50 gains the full 30 and ends at 80,
        // so that is where the healing must go.
        battle.Strike(scratched, scratched, 5);
        battle.Strike(wounded, wounded, 50);
        Assert.Contains(battle.PlayTurn(), message => message is ActiveAbilityMessage { ActiveAbilityType: ActiveAbilityType.Heal } heal && heal.TargetId == wounded.Id);
        Assert.Equal((95, 80), (scratched.Health, wounded.Health));
    }

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void BossesDoNotHealThemselves(bool isBoss, bool isHealed)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var healer = battle.Add(Battle.You, 4, 4, unit => (unit.ActiveAbilities, unit.Damage) = ([ActiveAbilityType.Heal], 30));
        battle.Add(Battle.Foe, 0, 8);
        battle.Start();
        healer.Entity.GetComponent<UnitComponent>().IsBoss = isBoss;
        battle.Strike(healer, healer, 50);
        battle.PlayTurn();
        Assert.Equal(isHealed ? 80 : 50, healer.Health);
    }

    [Fact]
    public void BossesTryTheirAbilitiesInAFixedOrder()
    {
        var abilities = new ActiveAbilityComponent();
        foreach (var type in new[]
                 {
                     ActiveAbilityType.Brem_NormalAttack, ActiveAbilityType.TheWailingDoomStrikes, ActiveAbilityType.PrecisionShot, ActiveAbilityType.Heal,
                     ActiveAbilityType.Catalyst, ActiveAbilityType.DeathScream, ActiveAbilityType.TheWailingDoomSweeps,
                 }) abilities.Add(type, default);
        // Only the random generator and the logger are real, so GetUnitAbilitiesInOrder must get
        // along without the other services; using one would throw.
        var services = new AiServices(null!, null!, null!, null!, null!, null!, null!, new IntBasedMersenneTwister(1), new NullLogger());
        HashSet<string> orders = [];
        // The twenty rounds draw from one generator, so both orders of the two Wailing Doom
        // abilities have to turn up among them. Any other change of order would add a third text
        // to the set and fail the comparison.
        for (int i = 0; i < 20; i++)
            orders.Add(string.Join(" ", new BremBossActiveAbilityActionGenerator(_ => true, services).GetUnitAbilitiesInOrder(abilities).Select(group => string.Join("+", group))));
        // Two abilities of one group have no order of their own; those that predict what they do come last, together.
        const string Order = "DeathScream Catalyst {0} PrecisionShot Brem_NormalAttack+Heal";
        Assert.Equal(
            [string.Format(Order, "TheWailingDoomStrikes+TheWailingDoomSweeps"), string.Format(Order, "TheWailingDoomSweeps+TheWailingDoomStrikes")],
            orders.Order());
    }

    [Fact]
    public void UnitsCanBeMadeToActOutOfTurn()
    {
        var battle = new Battle();
        battle.Configuration.Utilities = UsualWeights.Create();
        var soldier = battle.Add(Battle.You, 4, 4);
        var near = battle.Add(Battle.Foe, 4, 5);
        var far = battle.Add(Battle.Foe, 4, 8);
        battle.Start();
        var processor = battle.Runner.OperationProcessor;

        // The far enemy can be reached, but only when the steps are enough for it.
        processor.ComputerAbilityAction(soldier.Entity, ActiveAbilityType.Brem_NormalAttack, false, 1, new(new OnlyCertainTargetUtility(far.Entity, takeDirectly: true)));
        // The utility admits the far enemy alone. One step does not bring the soldier within reach
        // of it, so nothing happens, and the near enemy is not struck in its stead.
        Assert.Equal((100, 100, "4/4"), (near.Health, far.Health, soldier.Place));
        processor.ComputerAbilityAction(soldier.Entity, ActiveAbilityType.Brem_NormalAttack, false, 5, new(new OnlyCertainTargetUtility(far.Entity, takeDirectly: true)));
        Assert.Equal((100, 90), (near.Health, far.Health));
        // An action out of turn must not use up the ability that the unit has in its own turn.
        Assert.False(soldier.Entity.HasFlag(UnitFlag.ActiveAbilityUsed));

        // From given tiles it is a part of another ability, and nobody is told.
        Assert.Empty(battle.HearWhile(() => processor.ComputerAbilityAction(soldier.Entity, ActiveAbilityType.Brem_NormalAttack, [battle.Tile(4, 4)])));
        // Wherever the last call left the soldier, it now stands on 4/4, the one tile it was given
        // to strike from, and the near enemy has lost 10 like the far one before.
        Assert.Equal(("4/4", 90), (soldier.Place, near.Health));

        processor.ComputerMovementAction(soldier.Entity, 5, new(UtilityType.MaxDistanceToEnemies));
        Assert.True(battle.Runner.BattleQuery.GetDistance(soldier.Entity, far.Entity) > 4);
    }

    [Fact]
    public void ABossThatCannotStrikeOutOfTurnComesNearerAllTheSame()
    {
        var battle = new Battle();
        battle.Configuration.Utilities = UsualWeights.Create();
        var boss = battle.Add(Battle.You, 4, 1, unit => unit.Movement = 2);
        var enemy = battle.Add(Battle.Foe, 4, 8);
        battle.Start();
        boss.Entity.GetComponent<UnitComponent>().IsBoss = true;
        // The boss at 4/1 with 2 movement cannot get to 4/7, the one tile it may strike from.
        // Given tiles are binding, so it neither strikes nor moves.
        battle.Runner.OperationProcessor.ComputerAbilityAction(boss.Entity, ActiveAbilityType.Brem_NormalAttack, [battle.Tile(4, 7)]);
        Assert.Equal(("4/1", 100), (boss.Place, enemy.Health));
        // Without given tiles it still cannot strike, but it uses its 2 movement to come nearer,
        // from 4/1 to 4/3.
        battle.Runner.OperationProcessor.ComputerAbilityAction(boss.Entity, ActiveAbilityType.Brem_NormalAttack, false, null, null);
        Assert.Equal(("4/3", 100), (boss.Place, enemy.Health));
    }

    [Theory]
    [InlineData(ActiveAbilityType.SummonIceElemental, PlayerType.HumanAI, true, false, false)]
    [InlineData(ActiveAbilityType.SummonIceElemental, PlayerType.HumanAI, false, true, true)]
    [InlineData(ActiveAbilityType.SummonIceElemental, PlayerType.AI, true, true, true)]
    [InlineData(ActiveAbilityType.Heal, PlayerType.HumanAI, false, true, false)]
    [InlineData(ActiveAbilityType.Heal, PlayerType.HumanAI, true, false, true)]
    [InlineData(ActiveAbilityType.Repair, PlayerType.HumanAI, false, true, false)]
    [InlineData(ActiveAbilityType.Repair, PlayerType.HumanAI, true, false, true)]
    [InlineData(ActiveAbilityType.CombatRestoratives, PlayerType.HumanAI, false, true, false)]
    [InlineData(ActiveAbilityType.CombatRestoratives, PlayerType.HumanAI, true, false, true)]
    public void WhoeverIsLedUsesNoAbilityThatBreaksAnObjective(ActiveAbilityType ability, PlayerType leader, bool noSummons, bool noHealing, bool isUsed)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You, leader);
        battle.LetComputerPlay(Battle.Foe);
        battle.Define("Helper");
        AbilityConfiguration summoning = new(AbilityConstantType.unitToSpawn, "Helper");
        summoning.Add(AbilityConstantType.range, 2);
        foreach (var stat in new[] { AbilityVariableType.armor, AbilityVariableType.dmg, AbilityVariableType.hp }) summoning.Add(stat, [50]);
        battle.Configuration.Abilities.Add(ActiveAbilityType.SummonIceElemental, summoning);
        AbilityConfiguration healing = new();
        foreach (var amount in new[] { AbilityVariableType.hpToHeal, AbilityVariableType.hpToHeal_2 }) healing.Add(amount, [50]);
        battle.Configuration.Abilities.Add(ActiveAbilityType.CombatRestoratives, healing);
        battle.Configuration.EnableKalnAbilities = true;
        battle.Add(Battle.You, 4, 4, unit => (unit.ActiveAbilities, unit.Damage) = ([ability], 30));
        var wounded = battle.Add(Battle.You, 4, 3, unit =>
        {
            if (ability == ActiveAbilityType.Repair) unit.Traits.Add(UnitTrait.Mechanical);
        });
        battle.Add(Battle.Foe, 8, 8, enemy => enemy.Movement = 1);
        battle.Start();
        // Some abilities wait until it is worth it.
        battle.Strike(wounded, wounded, ability == ActiveAbilityType.CombatRestoratives ? 95 : 50);
        (battle.Runner.Restraint.NoSummons, battle.Runner.Restraint.NoHealing) = (noSummons, noHealing);
        // Summoning goes by NoSummons and the three healing abilities by NoHealing. The rows for a
        // led side set the two flags to opposite values, so an ability that looked at the wrong
        // one would fail. A side of the computer's own ignores them: it summons although both are
        // set.
        Assert.Equal(isUsed, battle.PlayTurn().Exists(message => message is ActiveAbilityMessage use && use.ActiveAbilityType == ability));
    }

    [Theory]
    [InlineData("4/4")] // where it stands
    [InlineData("3/4;4/4;5/4")]
    public void WhoeverIsLedKeepsOffTilesThatWillBeStruck(string marked)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You, PlayerType.HumanAI);
        battle.LetComputerPlay(Battle.Foe);
        var unit = battle.Add(Battle.You, 4, 4);
        battle.Add(Battle.Foe, 4, 5, enemy => enemy.Health = 300);
        battle.Start();
        // The places are read character by character, "3/4" as column 3 and row 4, so both numbers
        // must have one digit. The 9 turns outlast the single turn that is played.
        foreach (var tile in marked.Split(';')) battle.AddEffect(battle.Tile(tile[0] - '0', tile[2] - '0'), EffectType.HereWeCome_PendingTarget, turns: 9);
        // The attack is required as well, so that fleeing out of reach does not count as a
        // solution.
        Assert.Contains(battle.PlayTurn(), message => message is ActiveAbilityMessage attack && attack.CasterId == unit.Id);
        Assert.DoesNotContain(unit.Place, marked.Split(';'));
    }

    /// <summary>Who stands in flames goes and strikes from elsewhere, unless they do nothing to him.</summary>
    [Theory]
    [InlineData(null, false)]
    [InlineData(UnitTrait.Immune, true)]
    public void WhoeverIsLedLeavesAFireThatBurnsHim(UnitTrait? trait, bool stays)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You, PlayerType.HumanAI);
        battle.LetComputerPlay(Battle.Foe);
        battle.Configuration.Abilities.AddEnvironmentAbility(TriggeredAbilityType.EnvFireTileDamage, new(AbilityConstantType.hpPct, 10));
        var unit = battle.Add(Battle.You, 4, 4, unit => { if (trait is { } given) unit.Traits.Add(given); });
        battle.Add(Battle.Foe, 4, 5, enemy => (enemy.Health, enemy.Movement) = (300, 1));
        battle.Start();
        battle.AddEffect(battle.Tile(4, 4), EffectType.Fire, turns: 9);
        Assert.Contains(battle.PlayTurn(), message => message is ActiveAbilityMessage attack && attack.CasterId == unit.Id);
        // Both cases attack in this turn, and the place alone tells them apart. The immune unit
        // strikes from where it stands; the other has to end on another tile.
        Assert.Equal(stays, unit.Place == "4/4");
    }

    /// <summary>A soldier at 4/4 and whom it strikes, by the place; it moves where it has to.</summary>
    [Theory]
    [InlineData("4/6 100;4/2 20", "moves, strikes 4/2")] // the one that it can kill
    [InlineData("4/5 100 explosive;4/2 100", "moves, strikes 4/2")]
    [InlineData("4/5 100;4/3 100 thing", "strikes 4/5")] // things are worth less
    [InlineData("4/5 100 impervious;4/2 100", "moves, strikes 4/2")]
    [InlineData("4/5 100 neutral;4/2 100", "moves, strikes 4/2")]
    [InlineData("4/5 100;4/2 100 territory", "moves, strikes 4/2")]
    [InlineData("4/5 100 impervious", "finishes")]
    [InlineData("4/5 100 impervious", "strikes 4/5", 20)] // only a critical blow hurts
    [InlineData("8/8 100", "moves")]
    public void AUnitAttacksWhereItIsWorthMostAndElseApproaches(string enemies, string expected, int criticalChance = 0)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        // One blow of 20 kills the enemy with 20 health in the first case. The critical chance
        // also serves as critical damage; it is 0 except in the one case where an impervious enemy
        // becomes worth striking.
        var soldier = battle.Add(Battle.You, 4, 4, unit => (unit.Damage, unit.CritChance, unit.CritDamage) = (20, criticalChance, criticalChance));
        Dictionary<Piece, string> places = [];
        foreach (var enemy in enemies.Split(';'))
        {
            var words = enemy.Split(' ');
            var place = words[0].Split('/').Select(int.Parse).ToArray();
            places[battle.Add(words.Contains("neutral") ? Battle.Environment : Battle.Foe, place[0], place[1], unit =>
            {
                unit.Health = int.Parse(words[1]);
                // The third word may be missing. "neutral" and "territory" match no case because
                // they change nothing on the unit itself: the first decides the owner above, the
                // second marks the tile below.
                switch (words.ElementAtOrDefault(2))
                {
                    case "explosive": unit.PassiveAbilities = [TriggeredAbilityType.Explosive]; break;
                    case "thing": unit.Traits.Add(UnitTrait.Object); break;
                    case "impervious": unit.Traits.Add(UnitTrait.Impervious); break;
                }
            })] = words[0];
        }
        foreach (var (enemy, place) in places) enemy.Entity.GetMainTile(battle.State)!.GetComponent<TileComponent>().IsTerritoryTile = enemies.Contains($"{place} 100 territory");
        int Distance() => places.Keys.Min(enemy => battle.Runner.BattleQuery.GetDistance(soldier.Entity, enemy.Entity));
        int distance = Distance();

        Assert.Equal(expected, string.Join(", ", battle.PlayTurn().Select(Tell).OfType<string>()));
        // A mere approach has to spend the whole movement: the distance to the nearest enemy
        // shrinks by exactly that much.
        if (expected == "moves") Assert.Equal(distance - soldier.Movement, Distance());

        string? Tell(IInputMessage message) => message switch
        {
            MoveUnitMessage => "moves",
            ActiveAbilityMessage attack when attack.CasterId == soldier.Id => "strikes " + places.First(enemy => enemy.Key.Id == attack.TargetId).Value,
            FinishUnitTurnMessage => "finishes",
            _ => null,
        };
    }

    /// <summary>It counts as much as a defeated hero. What is won already needs nobody.</summary>
    [Theory]
    [InlineData(null, true)]
    [InlineData("opponent", true)]
    [InlineData("hero", false)]
    public void AHeroTakesGroundThatGivesPointsFirst(string? owner, bool isTaken)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You);
        var hero = battle.Add(Battle.You, 4, 4, unit => unit.Traits.Add(UnitTrait.Hero));
        var opponent = battle.Add(Battle.Foe, 4, 5);
        var gold = battle.Tile(2, 3).GetComponent<TileComponent>();
        gold.IsTerritoryTile = true;
        // Null leaves the ground without an owner. It is taken then as well as when the opponent
        // holds it, but not when the hero's own side does.
        if (owner != null) gold.TerritoryOwnedByPlayerId = (owner == "hero" ? hero : opponent).Entity.GetCurrentPlayer(battle.State)!.Id;
        battle.PlayTurn();
        Assert.Equal(isTaken, hero.Entity.GetMainTile(battle.State)!.Equals(battle.Tile(2, 3)));
    }
}
