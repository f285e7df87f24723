/*
 * Compares what BattleForecast foretells with what abilities then do. The first test lets the
 * computer play 20 mixed battles while Oracle listens to its inputs: at each message it judges the
 * last forecast and makes the next. The second repeats one small battle with 40 seeds and holds
 * the least and greatest loss against a single forecast.
 */
using KalnBattle;
using KalnBattle.AI;
using KalnClient;
using KalnMeta;

namespace Kaln.Tests;

[Trait("Category", "Slow")]
public class ForecastTests
{
    /// <summary>Luck may let an ability do more or less, but seldom. What the computer does next must not come into it.</summary>
    [Fact]
    public void AbilitiesDoWhatWasForetold()
    {
        MixedBattleSource source = new(1);
        var (right, wrong) = (0, 0);
        for (var seed = 1; seed <= 20; seed++)
        {
            var configuration = source.Create(seed);
            KalnRunner runner = new(configuration, recordBattleQuerySimulationRequests: false);
            runner.Initialize(configuration, seed, null, new() { RecordReplay = false, AddInputInterceptor = false });
            Oracle oracle = new(runner);
            runner.AiControl.RegisterAiInputMessageListener(oracle);
            runner.StartMatch();
            var state = runner.Match.GetState();
            // Twelve ended turns of player 0 are enough, so a battle that nobody wins ends as
            // well.
            while (!state.IsMatchFinished() && state.GetMatchTurn().GetAmountOfTurnsEnded(0) < 12)
            {
                var steps = runner.AiControl.RunComputerActionsForPlayer(state.GetCurrentPlayerEntityId());
                while (steps.MoveNext()) { }
            }
            (right, wrong) = (right + oracle.Right, wrong + oracle.Wrong);
        }
        // One wrong forecast in more than eight right ones is allowed: with 51 right, 6 wrong pass
        // (48 < 51) and 7 do not.
        Assert.True(right > 50 && wrong * 8 < right, $"{right} right, {wrong} wrong");
    }

    /// <summary>They decide by themselves, and luck chooses their places.</summary>
    [Theory, InlineData("Shamblors: u 3/4, A 4/4 | u =>", "4/4"), InlineData("RoyalFanfare: u 3/4, f 3/5 Summon Attack=100, A 5/5 | u =>", "5/5")]
    public void SummonsThatStrikeAtOnceDoWhatWasForetold(string line, string at)
    {
        TestBattleContent battles = new(GameContent.Load(Folders.Content));
        AbilityRow row = new(line, battles.FindOwner);
        UnitForecast? told = null;
        List<int> lost = [];
        for (var seed = 1; seed <= 40; seed++)
        {
            KalnRunner runner = new(row.CreateBattle(battles), recordBattleQuerySimulationRequests: false);
            runner.Initialize(runner.Configuration!, seed, null, new() { AddInputInterceptor = false, RecordReplay = false });
            TestBattle battle = new(runner);
            // The place is read as single digits: "4/4" gives column 4 and row 4.
            var (caster, unit) = (battle.GetUnitAt(new() { Col = 3, Row = 4 })!, battle.GetUnitAt(new() { Col = at[0] - '0', Row = at[2] - '0' })!);
            runner.StartMatch();
            // Foretold once, in the first battle and before any step has run. The ability's name
            // is the text before the colon.
            told ??= new BattleForecast(runner).Predict(caster, null, caster, Enum.Parse<ActiveAbilityType>(line[..line.IndexOf(':')])).Find(it => it.Unit == unit.Id);
            var before = unit.GetStat(StatType.Health, StatPart.Current);
            foreach (var step in row.Test.Actions) battle.Run(step);
            lost.Add(before - unit.GetStat(StatType.Health, StatPart.Current));
        }
        // Both ends must be met exactly, so a forecast that is too wide fails as one that is too
        // narrow does.
        Assert.Equal((lost.Min(), lost.Max()), (told!.Value.Least, told.Value.Most));
    }

    private sealed class Oracle(KalnRunner runner) : IAiInputMessageListener
    {
        public int Right, Wrong;
        private readonly IMatchState _state = runner.Match.GetState();
        private readonly BattleForecast _forecast = new(runner);
        private List<UnitForecast> _last = [];

        public void Listen(IInputMessage message)
        {
            // Others may act within an ability; that belongs to it.
            if (_state.GetCurrentPhase() != null) return;
            foreach (var foretold in _last)
            {
                var unit = _state.Get(foretold.Unit)!;
                // The dead count as 0, so a blow cannot take more than health and shield: from 50
                // and 10 down to 35 left is a loss of 25.
                var left = unit.IsDead(_state) ? 0 : unit.GetStat(StatType.Health, StatPart.Current) + unit.GetStat(StatType.Shield, StatPart.Current);
                var lost = foretold.Health + foretold.Shield - left;
                if (lost >= foretold.Least && lost <= foretold.Most) Right++;
                else Wrong++;
            }
            // Regular attacks and all other messages empty the list, so nothing is judged after
            // them.
            _last = message is ActiveAbilityMessage use && !StaticBattleRules.ActiveAbility.IsRegularAttack(use.ActiveAbilityType)
                ? _forecast.Predict(_state.Get(use.CasterId)!, null, _state.Get(use.TargetId)!, use.ActiveAbilityType) : [];
        }
    }
}
