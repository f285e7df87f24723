using KalnBattle;
using KalnBattle.AI;

namespace Kaln;

/// <summary>Leads the first side as experienced people do: its units keep out of the enemies' reach until one comes so near that they can strike first.</summary>
public sealed class WaitingPlayer(KalnRunner runner)
{
    private readonly IMatchState _state = runner.Match.GetState();
    private bool _hasMet;

    /// <summary>Plays a turn. Returns whether the turn is over with that; in the first round it always is.</summary>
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
