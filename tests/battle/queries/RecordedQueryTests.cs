/*
 * Checks the wrapper that records questions to a battle query. Questions that try things out on
 * the state are written down as request messages, so that a repeated battle can ask them again
 * through SimulationRequestRunner; for others simulation is disallowed while they are answered.
 * The constructor puts fakes around the wrapper that collect what was recorded, asked and logged,
 * and the tests compare these lists.
 */
using KalnCore;

namespace KalnBattle.Tests;

public class RecordedQueryTests
{
    private readonly TestBoard _board = new();
    private readonly List<BaseSimulationRequestMessage> _recorded = [];
    private readonly List<string> _log = [];
    private readonly IBattleQuery _query;
    private readonly IEntity _unit, _other;
    private readonly List<(string Question, bool IsSimulationDisallowed)> _asked = [];

    public RecordedQueryTests()
    {
        var player = _board.AddPlayer(TeamId.Team1_Default);
        _unit = _board.AddUnit(player, _board.Tile(0, 0));
        _other = _board.AddUnit(player, _board.Tile(1, 0));
        var recorder = Fake.Of<IReplayRecorder>(out var recording);
        // Takes any call on the recorder for a recording and expects the message as its first
        // argument; anything else fails at the cast.
        recording.Called = (_, arguments) => _recorded.Add((BaseSimulationRequestMessage)arguments[0]!);
        var wrapped = Fake.Of<IBattleQuery>(out var answers);
        // The flag is noted while the wrapped query is being called, because the wrapper takes it
        // back afterwards.
        answers.Called = (question, _) => _asked.Add((question, _board.State.IsSimulationDisallowed));
        answers["GetDistance"] = _ => throw new InvalidOperationException();
        var logger = Fake.Of<IKalnLogger>(out var log);
        log.Called = (_, arguments) => _log.Add((string)arguments[0]!);
        _query = new RecordedSimulationRequestsBattleQuery(recorder, wrapped, _board.State, logger);
    }

    [Fact]
    public void QuestionsThatTryThingsOutAreRecorded()
    {
        _query.GetMainInvalidTargetReasonForAllMovementTiles(_unit, _other, ActiveAbilityType.Klunkbomb);
        // Without a position there is no tile to name, and the message carries NO_ENTITY in its
        // place.
        _query.GetInvalidCasterReason(_unit, null!, ActiveAbilityType.Klunkbomb);
        // The tiles are given in an order other than that of the columns, so the check below also
        // shows that the message keeps it; the first is the main tile.
        _query.GetInvalidTargetReason(_unit, new UnitPosition([_board.Tile(2, 0), _board.Tile(1, 0)]), _other, ActiveAbilityType.Klunkbomb);

        var reason = Assert.IsType<GetMainInvalidTargetReasonForAllMovementTilesRequestMessage>(_recorded[0]);
        Assert.Equal((_unit.Id, _other.Id, ActiveAbilityType.Klunkbomb), (reason.AttackerId, reason.TargetUnitOrTileId, reason.ActiveAbilityType));
        Assert.Equal(EntityId.NO_ENTITY, Assert.IsType<GetInvalidCasterReasonRequestMessage>(_recorded[1]).AttackerTileId);
        Assert.Equal([_board.Tile(2, 0).Id, _board.Tile(1, 0).Id], Assert.IsType<GetInvalidTargetReason2RequestMessage>(_recorded[2]).AttackerTileIds);
        // A repeated battle asks for all whom this question is about.
        _query.CanBeAttackedFromAnyMovementTile(_unit, _other, ActiveAbilityType.Klunkbomb);
        // The message names no target, since it asks for all of them. The movement flag is not
        // ignored.
        var all = Assert.IsType<GetAllValidTargetsFromAllPossibleMovementTilesRequestMessage>(_recorded[3]);
        Assert.Equal((_unit.Id, ActiveAbilityType.Klunkbomb, false), (all.UnitId, all.AbilityType, all.IgnoreMovementFlag));
        Assert.All(_asked, question => Assert.False(question.IsSimulationDisallowed));

        // A missing unit is refused before anything is written down or passed on, so both counts
        // stay at the four questions above.
        Assert.Throws<ArgumentNullException>(() => _query.CanAttackAnyUnitFromAnyTileWithAnyAbility(null!));
        Assert.Equal((4, 4), (_recorded.Count, _asked.Count));
    }

    /// <summary>What was asked during a computer's turn is asked again before that turn.</summary>
    [Fact]
    public void NobodyIsAskedAboutWhoIsStillToArrive()
    {
        SimulationRequestRunner runner = new(_query, _board.State);
        runner.Apply(new GetInvalidCasterReasonRequestMessage { AttackerId = _unit.Id });
        // No entity has this id, so the runner drops the request without an error.
        runner.Apply(new GetZoneOfTerrorSimulationRequestMessage { ActorId = (EntityId)999 });
        // One missing tile among the attacker's is enough to drop the whole request, although the
        // unit and the other tile exist.
        runner.Apply(new HasValidTargetsRequestMessage { AttackerId = _unit.Id, AttackerTileIds = [_board.Tile(2, 0).Id, (EntityId)999] });
        Assert.Equal("GetInvalidCasterReason", Assert.Single(_asked).Question);
        // Nothing to run is an error, unlike a request about somebody who is not there.
        Assert.Throws<ArgumentOutOfRangeException>("request", () => runner.Apply(null));
    }

    [Fact]
    public void OtherQuestionsMustNotTryAnythingOut()
    {
        _query.GetBoardHeight();
        Assert.Equal([("GetBoardHeight", true)], _asked);
        // The wrapped query throws here. The flag being false afterwards shows that it is taken
        // back even when the answer fails; otherwise later simulations would stay forbidden.
        Assert.Throws<InvalidOperationException>(() => _query.GetDistance(_unit, _other));
        Assert.False(_board.State.IsSimulationDisallowed);

        // This question is reported in the log by its name and leaves no recording.
        _query.IsValidTarget(_unit, default, _other, ActiveAbilityType.Klunkbomb);
        Assert.Equal(["IsValidTarget is not supported to be called outside of the battle logic"], _log);
        Assert.Empty(_recorded);
    }
}
