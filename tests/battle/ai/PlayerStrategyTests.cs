/*
 * Checks how the computer player turns a battle into messages: drafting, random answers, ending a
 * turn, the choice of a tactic, and the building of messages from an action. Create starts a
 * battle with one soldier on each side and gathers the services that strategies work with. Ask
 * runs a strategy to its end and returns the last list it yielded. Tests change flags, traits or
 * components between the two, so a strategy sees the state as it is when asked.
 */
using KalnBattle.AI;
using KalnCore;

namespace KalnBattle.Tests;

public class PlayerStrategyTests
{
    [Theory]
    [InlineData(PlayerType.AI, "PickUnitMessage")]
    [InlineData(PlayerType.HumanAI, "PickUnitMessage")]
    [InlineData(PlayerType.Human, "FinishUnitTurnMessage")] // a person drafts for himself
    public void TheComputerDraftsBeforeItActs(PlayerType type, string expected)
    {
        var (battle, services) = Create(type);
        // One pick is open, and its index comes back in the message. For the human type it is
        // passed over, and since the soldier can neither move nor attack, the answer is to finish
        // the unit's turn.
        battle.Player(Battle.You).GetComponent<DraftingComponent>().PendingDraftingUnitIndices = [3];
        var message = Assert.Single(Ask(new DefaultPlayerStrategy(services, new AiQuery(services, false)), battle));
        Assert.Equal(expected, message.GetType().Name);
        if (message is PickUnitMessage pick) Assert.Equal(3, pick.UnitDraftIndex);
    }

    [Fact]
    public void EveryFourthAnswerIsRandom()
    {
        var (battle, services) = Create(PlayerType.AI);
        var usual = new Usual();
        // One strategy serves all eight calls, because the place in the pattern carries over from
        // one answer to the next.
        var strategy = new WithSomeRandomnessStrategy(usual, services);
        // The usual strategy answers only with a surrender, so any other message must come from
        // the random part. Answers 4 and 8 are the random ones.
        Assert.Equal("uuuruuur", string.Concat(Enumerable.Range(0, 8).Select(_ => Ask(strategy, battle)[0] is SurrenderMessage ? 'u' : 'r')));
    }

    [Fact]
    public void WithoutAnybodyToActTheTurnEnds()
    {
        var (battle, services) = Create(PlayerType.AI);
        // Create takes this flag off the units; here both sides get it back, so that neither
        // strategy finds a unit to act with.
        foreach (var unit in battle.State.GetPool(EntityPool.AliveUnits)) unit.GetComponent<UnitFlagsComponent>().Add(UnitFlag.NoActionAvailable);
        Assert.IsType<EndTurnMessage>(Assert.Single(Ask(new DefaultPlayerStrategy(services, new AiQuery(services, false)), battle)));
        Assert.IsType<EndTurnMessage>(Assert.Single(Ask(new EnvironmentPlayerStrategy(), battle)));
    }

    /// <summary>
    /// The first two cases differ only in the trait: a boss that is Steppable skips its turn, so
    /// that trait goes before being a boss. The last shows that a boss with active abilities
    /// switched off keeps a tactic of its own.
    /// </summary>
    [Theory]
    [InlineData(UnitTrait.Steppable, true, false, nameof(SkipTurnAiUnitTactic))]
    [InlineData(UnitTrait.NonAttacking, true, false, nameof(BremBossAiUnitTactic))]
    [InlineData(UnitTrait.NonAttacking, false, true, nameof(OnlyMoveAiUnitTactic))]
    [InlineData(UnitTrait.Hero, true, true, nameof(BossSkipActiveAbilityUnitTactic))]
    public void WhatSomebodyIsDecidesHowHeActs(UnitTrait trait, bool isBoss, bool disableActiveAbilities, string expected)
    {
        var (battle, services) = Create(PlayerType.AI);
        var unit = battle.Tile(0, 0).GetUnit(battle.State)!;
        unit.GetComponent<UnitComponent>().Traits.Add(trait);
        unit.GetComponent<UnitComponent>().IsBoss = isBoss;
        Assert.Equal(expected, new AiQuery(services, disableActiveAbilities).GetUnitTacticForUnit(unit).GetType().Name);
    }

    [Fact]
    public void WhatNeedsNoPlaceMovesNobody()
    {
        var (battle, _) = Create(PlayerType.AI);
        var unit = battle.Tile(0, 0).GetUnit(battle.State)!;
        // The null position says that the action needs no place. Exactly one message may follow,
        // so a movement put before the ability would fail here.
        var use = new UnitAction(UnitPosition.NullPosition(), battle.Tile(8, 8).GetUnit(battle.State), ActiveAbilityType.EntropyCannons);
        Assert.IsType<ActiveAbilityMessage>(Assert.Single(InputBuilder.GenerateInputMessagesFromUnitAction(use, unit, unit.GetUnitPosition(battle.State), skipFlags: true)));
    }

    /// <summary>A soldier who can neither move nor attack.</summary>
    private static (Battle Battle, AiServices Services) Create(PlayerType type)
    {
        var battle = new Battle();
        battle.LetComputerPlay(Battle.You, type);
        battle.Add(Battle.You, 0, 0, unit => unit.Movement = 0);
        battle.Add(Battle.Foe, 8, 8);
        var runner = battle.Start().Runner;
        // Clears the mark that a unit has nothing to do, so that the soldier is still asked
        // although it cannot move or attack.
        foreach (var unit in battle.State.GetPool(EntityPool.AliveUnits)) unit.GetComponent<UnitFlagsComponent>().Remove(UnitFlag.NoActionAvailable);
        // The services come from the running battle, except for utilities without any weights and
        // a random generator with a fixed seed, which makes each run alike.
        return (battle, new(
            battle.State, runner.InternalBattleQuery, runner.MovementQuery, runner.Pathfinders, runner.OperationProcessor, UtilityTests.Utilities(battle, []),
            runner.PlaybookDatabase, new IntBasedMersenneTwister(1), new NullLogger()));
    }

    private static List<IInputMessage> Ask(IAiPlayerStrategy strategy, Battle battle)
    {
        List<IInputMessage>? messages = [];
        // A strategy works in steps, and each one overwrites the list before it, so only the last
        // yielded list counts. One that yields nothing leaves the empty list.
        var steps = strategy.CalculateNextActionForPlayer(battle.Player(Battle.You));
        while (steps.MoveNext()) messages = steps.Current;
        return messages!;
    }

    /// <summary>
    /// Answers at once with a message that can be told apart from the random ones.
    /// </summary>
    private sealed class Usual : IAiPlayerStrategy
    {
        public IEnumerator<List<IInputMessage>> CalculateNextActionForPlayer(IEntity player)
        {
            yield return [new SurrenderMessage()];
        }
    }
}
