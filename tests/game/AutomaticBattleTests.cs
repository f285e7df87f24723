/*
 * Plays whole battles with AutomaticBattleRunner and checks what the result tells about the match
 * state, the replay and its validation. Run fixes the battle and the seed to 1, so the turn limit
 * alone tells its callers apart. The tests of a long battle and of a failed setup build their own
 * runners, because they need other seeds, a log or no battle.
 */
using KalnBattle;
using KalnClient;
using KalnCore;

namespace Kaln.Tests;

public class AutomaticBattleTests
{
    private readonly BuiltInBattles _source = new(level: 3);

    [Fact]
    public void AWholeBattleIsRepeatedTheSame()
    {
        var result = Run(200);
        Assert.True(result.State!.IsMatchFinished());
        Assert.Equal((true, "VALID"), (result.ValidationResult!.IsValid, result.ValidationResult.Reason));

        // Somebody else would have won with other numbers.
        result.Replay!.RngSeed++;
        // The seed is raised in the replay object itself, so what is asserted of the first result
        // has to come before. The recorded messages stay as they were.
        var other = new ReplayValidator(new NullLogger(), false, null, 200).RunReplay(result.Replay).Result.BattleResult!.ValidationResult;
        Assert.Equal((false, "DIFFERING_RANDOM_NUMBERS"), (other.IsValid, other.Reason));
        Assert.NotEqual("", new TextComparer(other.ReplayOutputStreams![0], other.ValidationOutputStreams![0]).FindLineDifferences().Rest1);
    }

    /// <summary>More turns than computers ever have between two steps of a person.</summary>
    [Fact]
    public void ALongBattleIsRepeatedToItsEnd()
    {
        // Seeds are played unvalidated, since the turn count is enough here. The first with more
        // than 20 such turns is played again with validation.
        var seed = Enumerable.Range(1, 50).First(seed => new AutomaticBattleRunner(new NullLogger(), _source.Create(seed), 200, false, validate: false, null, seed).Run()
            .State!.GetAmountOfTurnsEndedWithoutPlayerType([PlayerType.Environment]) > 20);
        AutomaticTestingTests.Log log = new();
        var result = new AutomaticBattleRunner(log, _source.Create(seed), 200, findReplayBugs: true, validate: true, null, seed).Run();
        Assert.Equal("VALID", result.ValidationResult!.Reason);
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void ABattleThatTakesTooLongIsNotJudged()
    {
        var result = Run(3);
        Assert.Equal((false, null, null), (result.State!.IsMatchFinished(), result.Exception, result.ValidationResult));
        Assert.Empty(result.Replay!.Messages);
    }

    [Fact]
    public void ABattleThatCannotBeSetUpIsAResultToo() =>
        Assert.NotNull(new AutomaticBattleRunner(new NullLogger(), null!, 200, false, validate: true, null, seed: 1).Run().Exception);

    private AutomaticBattleResult Run(int turns) => new AutomaticBattleRunner(new NullLogger(), _source.Create(1), turns, false, validate: true, null, seed: 1).Run();
}
