/*
 * Sends events in different orders to a game mode and checks what it asks of the server and when
 * it starts the battle. Play turns a string such as "shown press yes" into calls, and the nested
 * Mode writes down each request, start and error in Told. The joined list is compared with the
 * expected one, so a start too many, too few or too early fails alike.
 */
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>Scene, server and player can be ready in any order.</summary>
public class BattleLoadingTests
{
    private static readonly GameContent _content = GameContent.Load(Folders.Content);
    /// <summary>
    /// The battle id 7 is what appears as "start 7" in the expected strings, which shows that the
    /// start uses the battle from the answer.
    /// </summary>
    private static readonly IStartBattleResult _yes = new StartBattleSuccessResult(new() { BattleId = 7 }), _no = new StartBattleErrorResult(new(), "");

    /// <summary>All that a mode has to say for itself.</summary>
    private sealed class Mode(GameModeServices services, IStartBattleResult? immediate) : AGameModeSource(services)
    {
        /// <summary>
        /// In the order in which they happen, since the tests compare the order too.
        /// </summary>
        public readonly List<string> Told = [];
        public Action<IStartBattleResult?>? Answer;
        public override string Name => "Test";
        protected override BattleConfiguration LoadBattleInternal(bool isRestart = false) => new();
        protected override void SendStartBattleGameEvent(List<string> unitIds, int lineupIndex, string? machineOfWarUnitId) => Told.Add($"start {Battle!.BattleId} {unitIds[0]}");
        protected override void HandleLoadBattleGameEventError(StartBattleErrorResult result) => Told.Add("error");

        protected override void SendLoadBattleGameEventInternal(Action<IStartBattleResult> onFinish)
        {
            Told.Add("ask");
            // Kept so that a later event of the string can answer. With an immediate answer the
            // callback runs inside the request itself, before the caller has got control back.
            Answer = onFinish!;
            if (immediate != null) onFinish(immediate);
        }
    }

    /// <summary>
    /// A press before the answer is remembered, and further presses add no second start. After a
    /// refusal or an empty answer, a new request is made on the way to the next start, and leaving
    /// drops an answer that comes later.
    /// </summary>
    [Theory]
    [InlineData("yes shown press", "ask, start 7 hero")]
    [InlineData("shown press press yes press", "ask, start 7 hero")]
    [InlineData("shown yes press", "ask, start 7 hero")]
    [InlineData("shown press no press yes", "ask, error, ask, start 7 hero")]
    [InlineData("shown nothing press yes", "ask, ask, start 7 hero")]
    [InlineData("no shown", "ask, error")]
    [InlineData("yes shown press again press yes", "ask, start 7 hero, ask, start 7 hero")]
    [InlineData("shown leave yes press", "ask")]
    [InlineData("shown leave again press yes", "ask, ask, start 7 hero")]
    public void ABattleStartsOnceAllAreReady(string events, string expected) => Assert.Equal(expected, Play(events, immediate: false));

    /// <summary>As of a server that need not be asked.</summary>
    [Theory]
    [InlineData("shown press", "ask, start 7 hero")]
    [InlineData("shown press again press", "ask, start 7 hero, ask, start 7 hero")]
    [InlineData("shown next press next press", "ask, start 7 hero, ask, start 7 hero")]
    public void AnswersCanComeAtOnce(string events, string expected) => Assert.Equal(expected, Play(events, immediate: true));

    private static string Play(string events, bool immediate)
    {
        // Declared before the commands because their callback refers to it, while the mode in turn
        // needs the commands to be built. The callback must therefore not run before the
        // assignment below.
        Mode mode = null!;
        var commands = Answers.Create<IViewCommandExecutor>((name, arguments) =>
        {
            // It may be the message of a start that was refused at once.
            if (name == nameof(IViewCommandExecutor.CloseGenericMessagePopup) && mode.Told[^1].StartsWith("start", StringComparison.Ordinal)) mode.Told.Add("close message");
            // Somebody who leaves means it.
            if (name == nameof(IViewCommandExecutor.ShowGenericMessagePopup)) arguments.OfType<GenericMessagePopup.ButtonConfig>().First().OnButtonTapped!();
            return null;
        });
        // Services that the mode does not need in these tests are null. The answer is either given
        // at once or left to the events "yes", "no" and "nothing".
        mode = new(new(new LocalPlayer(_content, null).Progression, _content.Config, null!, commands, null!, new NullLogger()), immediate ? _yes : null);
        mode.HandleBattleStartedLoading();
        foreach (var what in events.Split(' '))
        {
            switch (what)
            {
                case "yes": mode.Answer!(_yes); break;
                case "no": mode.Answer!(_no); break;
                case "nothing": mode.Answer!(null); break;
                case "shown": mode.HandleShowBattle(); break;
                // The mode takes the line-up through a callback, here index 1 with a single
                // "hero", whose name then shows up in the list.
                case "press": mode.HandleStartMatch(() => (1, ["hero"], null!)); break;
                case "again": mode.LoadBattle(isRestart: true); break;
                case "next": mode.LoadBattle(); break;
                // Leaving has to be accepted. A refusal fails here, inside Play, and not at the
                // comparison of the strings.
                case "leave": Assert.True(mode.PauseSurrender(() => { })); break;
            }
        }
        return string.Join(", ", mode.Told);
    }
}
