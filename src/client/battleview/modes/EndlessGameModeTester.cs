/*
 * Calls two battle queries with randomly drawn units and abilities to see whether they throw.
 * HandleTurnStarted starts the routine Test, which spreads the queries over several frames and
 * keeps IsTesting true until both have passed. Try catches and logs an exception; the routine then
 * ends with IsTesting still true, so no later turn starts another run on this object.
 */
using System.Collections;
using Engine;
using KalnBattle;
using KalnCore;

namespace KalnClient;

/// <summary>Asks the battle in each turn what the interface would ask for a player who taps on everything. The battle waits meanwhile.</summary>
public sealed class EndlessGameModeTester(KalnRunner runner, IMatchState state, Behaviour routineStarter)
{
    /// <summary>
    /// Ticks is far larger than an int, so the unchecked cast keeps only its low 32 bits instead of
    /// risking an overflow exception.
    /// </summary>
    private readonly KalnBattle.IntBasedMersenneTwister _random = new(unchecked((int)DateTime.Now.Ticks), recordStacktrace: false);
    private Routine _test = null!;
    private bool _hasTested;

    public bool IsTesting { get; private set; }

    public void HandleTurnStarted()
    {
        if (!IsTesting) _test = routineStarter.Run(Test());
    }

    public void Stop() => routineStarter.Stop(_test);

    private IEnumerator Test()
    {
        IsTesting = true;
        yield return _hasTested ? null : new WaitSeconds(1);
        _hasTested = true;
        yield return null;
        // After an error the turn is not continued, because the next battle is about to start.
        if (!Try(TestDamagePrediction, "TestDamagePrediction")) yield break;
        yield return null;
        if (!Try(TestMovementSuggestion, "TextMovementSuggestion")) yield break;
        yield return null;
        IsTesting = false;
    }

    /// <summary>
    /// An iterator can't yield inside a try block that has a catch, so Test passes its queries here
    /// as plain methods. While the state isn't initialized, the query is skipped and counts as
    /// passed.
    /// </summary>
    private bool Try(Action test, string name)
    {
        try
        {
            if (state.IsInitialized()) test();
            return true;
        }
        catch (Exception e)
        {
            KalnViewLogger.Log(
                $"Exception during EndlessGameModeTester.{name}:{e.Message}", LogTopic.EndlessBattleTester, LogLevel.Error,
                StackDict.New("turnNumber", state.GetMatchTurn().GetAmountOfTurnsEnded(0), "StackTrace", e.StackTrace));
            return false;
        }
    }

    private void TestDamagePrediction()
    {
        // The answer is dropped, because only an exception matters. Without a living unit or an
        // ability, nothing is asked.
        if (DrawUnit() is { } unit && DrawAbility(unit) is { } ability) runner.BattleQuery.GetValidTargets(unit, unit.GetUnitPosition(state), ability);
    }

    private void TestMovementSuggestion()
    {
        var enemies = state.GetAllEnemyUnitsOfPlayer(state.GetCurrentPlayerEntityId(), onlyHeroes: false);
        // Units that cover several tiles are left out.
        if (enemies.Count > 0 && DrawUnit() is { } unit && unit.GetTiles(state).Count == 1 && DrawAbility(unit) is { } ability)
            runner.BattleQuery.GetBestTileToAttackFrom(unit, _random.NextElement(enemies), ability);
    }

    private IEntity? DrawUnit() => state.GetAllOriginalUnitsOfPlayer(state.GetCurrentPlayerEntityId(), onlyAlive: true) is { Count: > 0 } units ? _random.NextElement(units) : null;

    private ActiveAbilityType? DrawAbility(IEntity unit) =>
        unit.GetComponent<ActiveAbilityComponent>()?.Abilities is { Count: > 0 } abilities ? _random.NextElement(abilities.ToList()).AbilityName : null;
}
