using KalnBattle;
using KalnBattle.AI;

namespace Kaln;

/// <summary>Keeps the first side out of the other one's reach until somebody there has come so near that it can strike first, as people do who have learned it.</summary>
public sealed class WaitingPlayer(KalnRunner runner)
{
    private readonly IMatchState _state = runner.Match.GetState();
    private bool _hasMet;

    /// <summary>Whether the turn is over with it. In the first round it always is.</summary>
    public bool PlayTurn()
    {
        var player = _state.GetCurrentPlayerEntityId();
        if (_hasMet || player != _state.GetPlayers().First(player => player.GetPlayerComponent()!.Type != PlayerType.Environment).Id) return false;
        var query = runner.InternalBattleQuery;
        var heroes = _state.GetAllCurrentUnitsOfPlayer(player, onlyAlive: true);
        _hasMet = _state.GetMatchTurn().GetAmountOfTurnsStartedByPlayer(player) > 1
            && heroes.Exists(hero => query.GetAllValidTargetsFromAllPossibleMovementTiles(hero, hero.GetNormalAttackType()).AllTargets.Count > 0);
        if (_hasMet) return false;
        foreach (var hero in heroes)
        {
            Threats threats = new(_state, query);
            var start = hero.GetUnitPosition(_state);
            var safest = query.GetCurrentAndMovablePositionsFor(hero).MinBy(position => (threats.GetExpectedLoss(hero, position), query.GetDistance(start.MainTile!, position.MainTile!)));
            foreach (var message in InputBuilder.GenerateInputMessagesFromUnitAction(new(safest, null!, ActiveAbilityType.None), hero, start, skipFlags: true)) runner.Apply(message);
        }
        runner.Apply(new EndTurnMessage());
        return true;
    }
}
