/*
 * Covers what watches over a running game: the frame rate watcher that asks for plainer graphics,
 * the path of log messages from the engine to appenders and crash listeners, and the memory
 * snapshots. Most log tests attach a TarvoLogMessageReceivedHandler to a World, write through
 * Engine.Log and compare the lines that a small recording class collected. Logger, crash keys and
 * snapshot count are reached through static members, so tests that touch them reset what they
 * need.
 */
using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public class WatcherTests
{
    /// <summary>
    /// The limit given to Init is 25: 26 frames a second pass, 18 are too slow, and 1 is so far
    /// below that it is not taken for a slow device.
    /// </summary>
    [Theory]
    [InlineData(26, 0)]
    [InlineData(18, 1)]
    // A game that hardly moves stands still for another reason.
    [InlineData(1, 0)]
    public void SlowDevicesDrawMorePlainlyAndOnlyOnce(int fps, int expected)
    {
        using World world = new(new(1, 1));
        Quality quality = new();
        FpsStabilizer stabilizer = new();
        stabilizer.Init(25, 3, Placeholder.Of<ITracking>(), quality);
        // Each visit lasts four seconds of game time. Enable starts the watch afresh, so a slow
        // device is reported once per visit, two times in all.
        for (var visit = 0; visit < 2; visit++)
        {
            stabilizer.Enable();
            for (var i = 0; i < fps * 4; i++)
            {
                world.Step(1f / fps);
                stabilizer.StartFrame();
            }
            stabilizer.Disable();
        }
        Assert.Equal(expected * 2, quality.Reduced);
    }

    /// <summary>Battles begin at any moment of the half second that is being counted.</summary>
    [Fact]
    public void WaysIntoBattlesMakeNoDeviceSlow()
    {
        const int Fps = 40, Way = 47;
        using World world = new(new(1, 1));
        Quality quality = new();
        FpsStabilizer stabilizer = new();
        stabilizer.Init(25, 3, Placeholder.Of<ITracking>(), quality);
        stabilizer.Enable();
        // Battles last from 40 to 79 frames, so the way between them begins at ever different
        // points of the 20 frames that make half a second. At a steady 40 frames a second, a
        // reduction could only come from miscounting the frames passed to Wait.
        for (var battle = 0; battle < Fps; battle++)
        {
            Pass(Fps + battle, stabilizer.StartFrame);
            Pass(Way, stabilizer.Wait);
        }
        Assert.Equal(0, quality.Reduced);

        void Pass(int frames, Action count)
        {
            for (var i = 0; i < frames; i++)
            {
                world.Step(1f / Fps);
                count();
            }
        }
    }

    /// <summary>What the player chose afterwards holds.</summary>
    [Fact]
    public void TheGameChoosesAPlainerLookOnce()
    {
        using World world = new(new(1, 1));
        Settings settings = new() { AllowCheatMode = true };
        settings.AddFeatureToggle(KalnMeta.FeatureToggle.ForceLowFps);
        // While the toggle forces a low frame rate, the slowness is no reason to reduce anything,
        // and the one reduction is not used up: the next call still succeeds.
        Assert.False(settings.ReduceQuality());
        settings.RemoveFeatureToggle(KalnMeta.FeatureToggle.ForceLowFps);
        Assert.True(settings.ReduceQuality());
        Assert.Equal(GraphicsQuality.Good, settings.GraphicsQuality);
        settings.GraphicsQuality = GraphicsQuality.Best;
        // The reduction has been made once, so a later call returns false and leaves the player's
        // Best alone.
        Assert.False(settings.ReduceQuality());
        Assert.Equal(GraphicsQuality.Best, settings.GraphicsQuality);
    }

    [Fact]
    public void FaultsAreKeptAndTheFirstOneIsTold()
    {
        using World world = new(new(1, 1));
        Lines lines = new();
        List<string> crashes = [];
        new TarvoLogMessageReceivedHandler(lines, world).onCrash += (message, _) => crashes.Add(message);
        Engine.Log.Write(LogKind.Warning, "slow");
        Engine.Log.Write(LogKind.Warning, "Animator has not been initialized.");
        // The system had closed it by then.
        Engine.Log.Exception(new InvalidOperationException("The process already finished."));
        for (var frame = 0; frame < 3; frame++) Engine.Log.Exception(new InvalidOperationException("broken"));
        Engine.Log.Exception(new InvalidOperationException("broken too"));
        // The animator warning is dropped. Of three equal exceptions the first is written at once
        // and the other two are summed up when a different message arrives, so the count stands
        // before "broken too".
        Assert.Equal(["Warning slow", "Exception InvalidOperationException: The process already finished.", "Exception InvalidOperationException: broken", "Log That came 2 more times", "Exception InvalidOperationException: broken too"], lines.All);
        // The exception about the finished process is logged but is no crash, and after the first
        // crash "broken too" is not told either.
        Assert.Equal(["InvalidOperationException: broken"], crashes);
    }

    /// <summary>Whoever reads the log of a crash finds what was done about it.</summary>
    [Fact]
    public void WhatIsSaidOfACrashIsInTheLogToo()
    {
        Lines lines = new();
        using (World world = new(new(1, 1)))
        {
            // This writes to the log from within the handling of a message. The line has to reach
            // the appender without setting off a new round of listeners.
            new TarvoLogMessageReceivedHandler(lines, world).onCrash += (_, _) => Engine.Log.Write(LogKind.Warning, "sent");
            // A listener that has an answer to everything comes to an end.
            world.Logged += (_, text, _) => Engine.Log.Write(LogKind.Log, $"Re: {text}");
            // The exception comes from a pool thread. Wait makes sure that it was logged before
            // the world is disposed, and the lines are compared only after that.
            Task.Run(() => Engine.Log.Exception(new InvalidOperationException("broken"))).Wait();
        }
        // There is a single reply, to the exception itself. Neither "sent" nor the reply gets one,
        // which is what ends the chain.
        Assert.Equal(["Exception InvalidOperationException: broken", "Warning sent", "Log Re: InvalidOperationException: broken"], lines.All);
    }

    [Fact]
    public void WhoWantsNoLogFileGetsNone()
    {
        using World world = new(new(1, 1));
        Pages pages = new();
        LogSettings settings = new(new() { logToDisk = false }, () => { });
        // The formatter passes on the bare message, so the pages can be compared with the texts
        // written below.
        new TarvoLogMessageReceivedHandler(new FileLogAppender(pages, (message, _, _, _, _) => [message]), world).Follow(settings);
        Engine.Log.Write(LogKind.Warning, "unheard");
        // The handler follows the settings object, so the change takes effect on the next message
        // without a second call of Follow.
        settings.SetShouldLogToDisk(true);
        Engine.Log.Write(LogKind.Warning, "heard");
        Assert.Equal(["heard"], pages.All);
    }

    /// <summary>The game may be begun anew in the same window. What the earlier one left out does not count any more.</summary>
    [Fact]
    public void ACategoryThatIsSwitchedOnAgainIsHeard()
    {
        using World world = new(new(1, 1));
        LogFilter filter = new();
        TarvoLogMessageReceivedHandler handler = new(new Lines(), world, filter);
        LogSettings settings = new(new(), () => { });
        handler.Follow(new LogSettings(new() { ignoreLogCategories = [nameof(CommonLogCategory.Network)] }, () => { }));
        // Following new settings replaces what the earlier ones left out: Network is heard again,
        // while Tracking is silent by the default list.
        handler.Follow(settings);
        Assert.Equal((true, false), (IsHeard(CommonLogCategory.Network), IsHeard(CommonLogCategory.Tracking)));
        settings.SetLogEnabledForCategory(CommonLogCategory.Tracking, true);
        Assert.True(IsHeard(CommonLogCategory.Tracking));

        bool IsHeard(CommonLogCategory category) => filter.ShouldLog("", QMLogType.Log, $"{category}", null);
    }

    /// <summary>The log has the way to an error, in which state the game was, and nothing that opens an account.</summary>
    [Fact]
    public void AnErrorCanBeFollowedBack()
    {
        using World world = new(new(1, 1));
        Lines lines = new();
        _ = new TarvoLogMessageReceivedHandler(lines, world);
        Logger log = new();
        log.AddLogAppender(new EngineLogAppender(), "engine");
        QMLogger.SetLogger(log);
        try
        {
            KalnLogger logger = new();
            LogSecrets.Add("open-sesame");
            logger.SetCustomKey(KalnLoggerCustomKey.Battle_Map, "causeway");
            // Null does not wipe the value for the report: the line after the error still names
            // the causeway.
            logger.SetCustomKey(KalnLoggerCustomKey.Battle_Map, null);
            logger.AddBreadcrumb(LogTopic.Loot, "opens chest {0}", 7);
            logger.Log("nobody needs to know", LogLevel.Debug);
            logger.Log("look here", LogLevel.Highlight);
            // Of a part of the game that knows more levels. It is no error.
            logger.Log("who knows", (LogLevel)7);
            // A range from 3 to 3 has one outcome, which makes the logged roll predictable.
            Assert.Equal(3, new LoggedRandomGenerator(logger).Next(3, 3));
            logger.Log("refused", LogTopic.Loot, LogLevel.Error, StackDict.New("answer", "who says open-sesame?"));
            // The debug line is missing, the unknown level appears as its number in an ordinary
            // line, and the registered secret is masked even inside the extra data of the error.
            Assert.Equal(
                ["Log [Breadcrumbs] [Loot] opens chest 7", "Log [General] <color=#ff7ceb>look here </color>", "Log [General] 7: who knows ", "Log [General]   Roll 3-3 : 3 ", "Error [Loot] refused [answer=who says ***?]"],
                lines.All[..5]);
            // The error is followed by exactly one more line, which holds the custom keys and so
            // the state of the game.
            Assert.Contains("Battle_Map=causeway", Assert.Single(lines.All[5..]));
        }
        finally
        {
            // The logger and the crash keys are static and would otherwise carry over into other
            // tests.
            QMLogger.SetLogger(null);
            CrashManager.SetCustomKey("Battle_Map", "");
        }
    }

    /// <summary>Whoever looks into an error has to know that its battle is missing, and not because there was none.</summary>
    [Fact]
    public void ABattleThatCannotBeSentIsTold()
    {
        using World world = new(new(1, 1));
        KalnLogger logger = new();
        logger.AddLogUploadManager(new NoLogUploads());
        logger.SetReplayOwner(() => throw new InvalidOperationException("broken"));
        // The replay key is listed although its owner throws. The exception does not escape; the
        // report carries a failure marker as the value instead.
        Assert.Equal(["MemoryUsed", "Battle_Replay_"], logger.SetCustomKeysBeforeCrash());
        Assert.Contains("Battle_Replay_=__CUSTOM_KEY_FAILED__", CrashManager.Describe());
        // Without an owner there is no battle to miss, so the key disappears from the list and
        // from the description.
        logger.ClearReplayOwner();
        Assert.Equal(["MemoryUsed"], logger.SetCustomKeysBeforeCrash());
        Assert.DoesNotContain("Battle_Replay_", CrashManager.Describe());
    }

    /// <summary>Neither the others nor whoever has logged the error can help it.</summary>
    [Fact]
    public void AListenerThatFailsKeepsNoErrorFromTheOthers()
    {
        using World world = new(new(1, 1));
        KalnLogger logger = new();
        Listener faulty = new() { Fails = true }, sound = new();
        logger.AddErrorListener(faulty);
        logger.AddErrorListener(sound);
        // Even a disabled logger passes errors to its listeners.
        logger.SetEnabled(false);
        logger.Log("refused", LogLevel.Error);
        Assert.Equal((1, 1), (faulty.Heard, sound.Heard));
    }

    [Fact]
    public void WhatMemoryHoldsIsWrittenDownTwiceInTenRounds()
    {
        using World world = new(new(1, 1));
        new SceneObject("left over").Add<Canvas>();
        // The round count is static, so it has to start from zero for the numbers below to hold.
        MemoryProfilingUtils.ResetLoopCount();
        // Rounds 5 and 10 write files, but only round 10 returns true; round 11 adds nothing. The
        // query is lazy and runs while Assert.Equal reads it, so the files exist before the folder
        // is listed.
        Assert.Equal([10], Enumerable.Range(1, 11).Where(_ => MemoryProfilingUtils.CreateSnapshot(() => { })));
        var files = Directory.GetFiles(MemoryProfilingUtils.AbsoluteMemorySnapshotStoragePath).Order().ToArray();
        // The first 11 characters, as in "Snapshot-05", leave out whatever stands between the
        // number and the extension.
        Assert.Equal(["Snapshot-05.png", "Snapshot-05.snap", "Snapshot-10.png", "Snapshot-10.snap"], files.Select(file => Path.GetFileName(file)[..11] + Path.GetExtension(file)));
        // In sorted order index 1 is the .snap file of round 5, whose text lists the canvas made
        // above.
        Assert.Contains("1 Canvas", File.ReadAllLines(files[1]));
    }

    private sealed class Listener : KalnLoggerErrorListener
    {
        public int Heard;
        public bool Fails;

        public void HandleKalnLoggerError(KalnCrashReportError error)
        {
            // Counting comes before the throw, so the faulty listener also shows that it was
            // called.
            Heard++;
            if (Fails) throw new InvalidOperationException("deaf");
        }
    }

    [Fact]
    public void ACrashReportTellsWhereThePlayerWas()
    {
        using World world = new(new(1, 1));
        List<string> log = [];
        CrashlyticsAppender appender = new(log.Add);
        appender.Log("noise", "", QMLogType.Log, "Network", null);
        appender.Log("opened the shop", "", QMLogType.Log, "Breadcrumbs", null);
        appender.Log("no answer", "", QMLogType.Error, "Network", "Login");
        // Ordinary Network noise is left out, breadcrumbs are kept as bare text, and errors carry
        // their type, category and topic.
        Assert.Equal(["[0] opened the shop", "[0][Error][Network][Login] no answer"], log);
    }

    private sealed class Quality : IQualitySettingsProvider
    {
        public int Reduced;

        public bool ReduceQuality()
        {
            // Each call counts, so a watcher that asked again within one visit would raise the
            // total above the expected one.
            Reduced++;
            return true;
        }
    }

    private sealed class Pages : IFileAppender
    {
        public readonly List<string> All = [];

        public void WriteToFile(List<string> pieces) => All.AddRange(pieces);
    }

    private sealed class Lines : ILogAppender
    {
        public readonly List<string> All = [];
        /// <summary>
        /// Stack trace, category and topic are dropped, so the expected lines consist of the kind
        /// and the message.
        /// </summary>
        public void Log(string message, string stackTrace, QMLogType type, string? category, string? topic) => All.Add($"{type} {message}");
    }
}
