/*
 * Checks how a player is offered units, picks one and has it placed, both in ordinary drafts and
 * in those that bring dead heroes back. The constructor gives a match bench five units and one
 * spawn point, lets the drafting operations run and replaces adding units and paying points with
 * stubs. Each test opens a draft with VerifyNextDrafting or VerifyNextResurrectDrafting, then
 * picks or rerolls, and compares the player's DraftingComponent, the log and the recorded calls.
 * The draft has to be opened first, because picks and rerolls work on what is pending.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class DraftingTests
{
    private readonly MatchBench _bench = new();
    private readonly DraftingComponent _drafting;
    /// <summary>
    /// Sum of the payments that reach the RemoveReinforcementPoint stub. It subtracts, so paying 2
    /// shows as -2. The component's own ReinforcementPoints stay as they are, so a test that needs
    /// another balance sets it itself.
    /// </summary>
    private int _reinforcements;

    public DraftingTests()
    {
        _drafting = _bench.Human.GetComponent<DraftingComponent>();
        // The order gives the indices by which the tests pick: a is 0 and e is 4. As b and d share
        // the highest power of 30, a draw has to decide between them.
        foreach (var (id, power) in new[] { ("a", 10), ("b", 30), ("c", 20), ("d", 30), ("e", 5) })
        {
            _drafting.AddUnitAvailableForDrafting(id);
            _bench.Configuration.Units.Add(new() { Id = id, Power = power });
        }
        // The entries are turns: two drafts are due in turn 1 and the third not before turn 4, so
        // two picks use up what the first turn offers.
        _bench.Drafting.DraftInTurns = [1, 1, 4];
        _bench.Drafting.SelectionAmountPerDraft = 3;
        _bench.AddSpawnPoint(_bench.Human, 0, 0);
        _bench.Run<NextDraftingOperation>("VerifyNextDrafting");
        _bench.Run<NextResurrectDraftOperation>("VerifyNextResurrectDrafting");
        _bench.Run("PickUnit");
        _bench.Operations["RemoveReinforcementPoint"] = args => _reinforcements -= (int)args[1]!;
        // Puts a real unit on the first of the given tiles, so that a later pick finds that place
        // taken.
        _bench.Operations["AddUnit"] = args =>
        {
            _bench.Log.Add($"AddUnit {args[0]}");
            return new AddUnitResult(_bench.Unit(_bench.Human, Text(((List<EntityId>)args[1]!)[0])));
        };
    }

    private string Text(EntityId tileId) => QueryBoard.Text([_bench.State.Get(tileId)!]);

    [Fact]
    public void TheStrongestComeFirstAndTheRestByChance()
    {
        _bench.Drafting.IsPrioritized = true;
        // The answers are positions among the candidates still left. Of b and d, position 1 is d,
        // index 3. Of a, b, c and e, position 3 is e, index 4. The third draw has no answer queued
        // and yields position 0, which is a. The ranges shrink from 0-4 to 0-3 because a unit
        // already offered is not drawn again.
        _bench.DrawAnswers.Enqueue(1);
        _bench.DrawAnswers.Enqueue(3);
        _bench.Processor.VerifyNextDrafting();
        // The second of the two strongest, then two of a, b, c, e.
        Assert.Equal([3, 4, 0], _drafting.PendingDraftingUnitIndices);
        Assert.Equal(["0-2", "0-4", "0-3"], _bench.Draws);
        var (player, tile) = ((int)_bench.Human.Id, (int)_bench.Board[0, 0].Id);
        Assert.Equal(
            $$"""
            System_UnitDrafting {{player}} {
            UnitDraft {{player}} UnitDraft_UnitIndex=3
            UnitDraft {{player}} UnitDraft_UnitIndex=4
            UnitDraft {{player}} UnitDraft_UnitIndex=0
            SpawnPointDraft {{player}} SpawnPointDraft_TileId={{tile}} SpawnPointDraft_OriginalTileId={{tile}} UnitDraft_Mode=1
            }
            """, _bench.TakeLog());
    }

    [Fact]
    public void EachTurnHasItsDraftsAndTheDeadAreReplacedBesides()
    {
        _bench.Drafting.DraftAfterUnitDeath = true;
        // A dead unit is owed a draft of its own, on top of the two that turn 1 has. It is served
        // first, which is why its id is pending right after opening.
        _drafting.UnitsDeadBeforeLastDrafting.Add((EntityId)99);
        _bench.Processor.VerifyNextDrafting();
        Assert.Equal((EntityId)99, _drafting.PendingDraftingDeadUnitId);
        // Each pick closes one draft and opens the next while one is due: the replacement and two
        // for turn 1 make three.
        for (var i = 0; i < 3; i++)
        {
            Assert.True(_drafting.IsPendingDraftingDecision);
            _bench.Processor.PickUnit(i, continuePhase: false);
        }
        Assert.False(_drafting.IsPendingDraftingDecision);
        // The replacement leaves no entry here, so three picked units make two drafted turns.
        Assert.Equal([1, 1], _drafting.DraftedTurns);
        Assert.Equal(["d", "e"], _drafting.GetRemainingDrafts().Select(draft => draft.UnitId));
        Assert.Empty(_drafting.UnitsDeadBeforeLastDrafting);
        Assert.DoesNotContain(_bench.Operations.Calls, call => call.Operation == "ContinueTurnPhase");
        // The place is taken, so the next unit stands beside it.
        Assert.Equal("00 01 11", QueryBoard.Text(_bench.Human.GetComponent<PlayerComponent>().UnitIds.Select(id => _bench.State.Get(id).GetMainTile(_bench.State)!)));
    }

    [Theory]
    [InlineData(-1)]
    [InlineData(5)]
    [InlineData(4)]
    public void AWrongPickChangesNothing(int index)
    {
        // Five units make 0 to 4 the valid indices, so -1 and 5 lie just outside. Index 4 lies
        // within, but is registered as drafted here and must be refused for that reason.
        _drafting.RegisterUnitDrafted(4);
        _bench.Processor.VerifyNextDrafting();
        // Opening the draft writes to the log. Without emptying it the check for silence below
        // would fail.
        _bench.TakeLog();
        _bench.Processor.PickUnit(index, continuePhase: true);
        Assert.Empty(_bench.Log);
        Assert.True(_drafting.IsPendingDraftingDecision);
    }

    [Theory]
    [InlineData(false, false, 0)]
    [InlineData(true, true, -2)]
    public void AUnitOnTheReservedTileIsInTheWayUnlessCrashLandingsAreAllowed(bool crash, bool lands, int paid)
    {
        (_drafting.DraftingCost, _drafting.ReinforcementPoints) = (2, 2);
        _bench.Drafting.IsRandomCrashLanding = crash;
        _bench.Processor.VerifyNextDrafting();
        // The enemy arrives after the draft has been opened, when tile 00 is already reserved.
        // Placed earlier, it would test how a spawn tile is chosen instead.
        var enemy = _bench.Unit(_bench.Computer, "00");
        // The balance is emptied once the draft is open. The row with a crash landing still lands
        // and pays the cost of 2, so an open draft is not lost by having no points at the time of
        // the pick.
        _drafting.ReinforcementPoints = 0;
        _bench.Processor.PickUnit(1, continuePhase: false);
        Assert.Equal((lands, lands, paid), (_bench.Log.Contains("AddUnit b"), enemy.IsDead(_bench.State), _reinforcements));
        // A blocked pick reports one error and leaves the draft open, so the player can pick
        // again.
        Assert.Equal(lands ? 0 : 1, _bench.Errors.Count);
        Assert.Equal(!lands, _drafting.IsPendingDraftingDecision);
    }

    [Fact]
    public void ACrashLandingThatFailsCostsNothing()
    {
        (_drafting.DraftingCost, _drafting.ReinforcementPoints) = (2, 2);
        _bench.Drafting.IsRandomCrashLanding = true;
        _bench.Processor.VerifyNextDrafting();
        // The enemy on the landing tile cannot die, so even a crash landing has no room.
        _bench.Unit(_bench.Computer, "00").GetComponent<UnitFlagsComponent>().Add(UnitFlag.PreventDeath);
        _bench.Processor.PickUnit(null, continuePhase: false);
        Assert.Equal(0, _reinforcements);
        // The group opened in the log must be closed on failure too, or whatever is logged next
        // would fall inside it.
        Assert.Equal("}", _bench.Log[^1]);
        Assert.True(_drafting.IsPendingDraftingDecision);
    }

    [Fact]
    public void DraftedUnitsHaveTheRarityOfTheirPlayer()
    {
        _bench.Human.GetComponent<PlayerComponent>().CurrentRarity = Rarity.Epic;
        _bench.Processor.VerifyNextDrafting();
        _drafting.UnitsDeadBeforeLastDrafting.Add((EntityId)99); // Here the dead are not replaced.
        // The first of the two drafts of turn 1. Another one follows, so the phase is not to
        // continue yet.
        _bench.Processor.PickUnit(1, continuePhase: false);
        Assert.Contains("AddUnit b:Epic", _bench.Log);
        // The turn has waited for the last pick.
        _bench.Processor.PickUnit(2, continuePhase: true);
        Assert.False(_drafting.IsPendingDraftingDecision);
        Assert.Single(_bench.Operations.Calls, call => call.Operation == "ContinueTurnPhase");
    }

    [Fact]
    public void ARerollOffersOthers()
    {
        _bench.Processor.VerifyNextDrafting();
        Assert.Equal([0, 1, 2], _drafting.PendingDraftingUnitIndices);
        _bench.TakeLog();
        _bench.Make<RerollDraftOptionOperation>().Execute();
        // Three of the five units were offered, so two others are left for the new offer, which is
        // therefore shorter than SelectionAmountPerDraft.
        Assert.Equal([3, 4], _drafting.PendingDraftingUnitIndices);
        Assert.Equal(4, _bench.Log.Count);
        _drafting.DraftingCost = 1;
        _bench.Drafting.RerollCost = 1;
        // There are no points to pay with, so the reroll is refused: the count stays at 1 and
        // nothing is paid.
        _bench.Make<RerollDraftOptionOperation>().Execute();
        Assert.Equal((1, 0), (_drafting.RerolledDraftingAmount, _reinforcements));
        // Two points cover the draft and the reroll together, each costing 1. The reroll alone is
        // paid, which gives -1.
        _drafting.ReinforcementPoints = 2;
        _bench.Make<RerollDraftOptionOperation>().Execute();
        Assert.Equal((2, -1), (_drafting.RerolledDraftingAmount, _reinforcements));
    }

    [Fact]
    public void AFallenHeroComesBackAndCanActAtOnce()
    {
        var hero = _bench.Unit(_bench.Human, "20", UnitTrait.Hero);
        var summon = _bench.Unit(_bench.Human, "21", UnitTrait.Hero, UnitTrait.Summon);
        // The summon dies first and the hero second, and the draft below offers index 1 alone.
        // Changing the order of these deaths may change the expected index.
        _bench.Processor.KillUnit(hero, summon);
        _bench.Processor.KillUnit(hero, hero);
        // Neither soldiers nor mines are heroes that could come back.
        _bench.Processor.KillUnit(hero, _bench.Unit(_bench.Human, "22"));
        _bench.Processor.KillUnit(hero, _bench.Unit(_bench.Human, "30", UnitTrait.Hero, UnitTrait.Steppable));
        _bench.Processor.KillUnit(hero, _bench.Unit(_bench.Human, "31", UnitTrait.Hero, UnitTrait.PermaDeath));
        // This one has run away.
        _bench.Processor.RemoveUnit(_bench.Unit(_bench.Human, "32", UnitTrait.Hero), removeEffects: false, keepActive: false);
        hero.GetComponent<UnitFlagsComponent>().Add(UnitFlag.TurnFinished);
        // Opening a draft takes one point at once, which leaves 1 while the first draft is pending
        // and 0 after the pick has opened the second.
        _drafting.ResurrectDraftingPoints = 2;
        _bench.Processor.VerifyNextResurrectDrafting();
        Assert.Equal([1], _drafting.PendingDraftingUnitIndices);
        Assert.Equal((DraftMode.Resurrect, 1), (_drafting.CurrentDraftingMode, _drafting.ResurrectDraftingPoints));
        Assert.Equal(["0-1"], _bench.Draws); // the place alone: every spawn point was a unit's

        _bench.TakeLog();
        _bench.Note("ResurrectUnit");
        _bench.Processor.PickUnit(1, continuePhase: false);
        var (player, id, tile) = ((int)_bench.Human.Id, (int)hero.Id, (int)_bench.Board[0, 0].Id);
        Assert.Equal($"System_PickUnit {player} {{|PickUnit {player} SpawnPointDraft_TileId={tile}", string.Join('|', _bench.Log.Take(2)));
        Assert.StartsWith($"ResurrectUnit({id}, Any, {tile}, 2147483647", _bench.Log[2]);
        // The flag set before the draft has to be cleared and told as well, otherwise the hero
        // would return without being able to act this turn.
        Assert.Equal($"ChangeStats {id} UnitStats_TurnFinished=0", _bench.Log[3]);
        Assert.False(hero.HasFlag(UnitFlag.TurnFinished));
        // The second point opens the next draft at once.
        Assert.Equal((true, 0), (_drafting.IsPendingDraftingDecision, _drafting.ResurrectDraftingPoints));
    }
}
