/*
 * Plays one whole turn per call of PlayTurn, for whichever player is current. Each round draws a
 * unit that can still act, DrawAction picks its action, and the runner applies the resulting
 * messages. The state is fetched once and asked again after each message, and all draws share one
 * seeded generator, so their order matters for repeating a battle.
 */
using KalnBattle;
using KalnBattle.AI;
using KalnCore;

namespace Kaln;

/// <summary>Makes random moves: goes anywhere within reach and half of the time uses any ability on any target. The computer has to be better than that.</summary>
public sealed class RandomPlayer(KalnRunner runner, int seed)
{
    /// <summary>
    /// Bounds the loop if units keep having actions left; after that the turn is ended anyway.
    /// </summary>
    private const int MaxActions = 200;

    private readonly IMatchState _state = runner.Match.GetState();
    private readonly MersenneTwister _random = new(seed);

    public void PlayTurn()
    {
        var player = _state.GetCurrentPlayerEntityId();
        for (var i = 0; i < MaxActions && IsTurnOf(player); i++)
        {
            var units = _state.Get(_state.Get(player)!.GetPlayerComponent()!.CurrentlyOwnedUnitIds).FindAll(unit => unit.HasActionLeft() && !unit.IsDead(_state));
            if (units.Count == 0) break;
            var unit = Draw(units);
            // One action can become several messages, and any of them may finish the match or the
            // turn, so the rest are then dropped.
            foreach (var message in InputBuilder.GenerateInputMessagesFromUnitAction(DrawAction(unit), unit, unit.GetUnitPosition(_state), skipFlags: false))
                if (IsTurnOf(player)) runner.Apply(message);
        }
        if (IsTurnOf(player)) runner.Apply(new EndTurnMessage());
    }

    private bool IsTurnOf(EntityId player) => !_state.IsMatchFinished() && _state.GetCurrentPlayerEntityId() == player;

    private UnitAction DrawAction(IEntity unit)
    {
        var query = runner.BattleQuery;
        var positions = query.GetCurrentAndMovablePositionsFor(unit);
        // Holds one entry per position, target and ability, so an ability with ten such pairs is
        // drawn ten times as often as one with a single pair.
        List<UnitAction> uses = [];
        if (!unit.HasFlag(UnitFlag.ActiveAbilityUsed) && _random.Next(1) == 0)
            foreach (var ability in unit.GetComponent<ActiveAbilityComponent>().Abilities)
                if (ability.CanCurrentlyBeUsed && !unit.IsAbilityBlocked(ability.AbilityName))
                    foreach (var position in positions)
                        foreach (var target in query.GetValidTargets(unit, position, ability.AbilityName).AllTargets) uses.Add(new(position, target, ability.AbilityName));
        return uses.Count > 0 ? Draw(uses) : new(Draw(positions), null, ActiveAbilityType.None);
    }

    /// <summary>
    /// Relies on Next including its bound: three elements ask for Next(2), which gives 0, 1 or 2.
    /// The list must not be empty.
    /// </summary>
    private T Draw<T>(List<T> from) => from[_random.Next(from.Count - 1)];
}
