/*
 * Checks that the player's settings last, and that logs of faults go out as often as they should.
 * The settings tests choose something on one Settings object and ask a new one, which reads the
 * same file as after a start. The file's name is static and set anew for each test, so what one
 * test stores does not reach the next. The log tests put LowMemoryLogUploader or
 * LogAutoUploadManager in front of two small recorders, Waiting and Uploads, and count what
 * arrives there.
 */
using System.Reflection;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class SettingsTests : IDisposable
{
    public SettingsTests() => Settings.settingsFilename = $"settings-{Guid.NewGuid():N}.json";
    public void Dispose() => Settings.settingsFilename = null;

    /// <summary>
    /// Hides System.IO.File within this class, which is why that one is written out in full below.
    /// The path is put together at each use, since the name changes from test to test.
    /// </summary>
    private static string File => Path.Combine(PathHelper.GetPersistentDataPath(), Settings.settingsFilename!);

    [Fact]
    public void ChoicesAreThereAgainAfterAStart()
    {
        Settings settings = new() { AllowCheatMode = true };
        settings.SetSoundVolume(0);
        settings.SetGameSpeed(1.55f);
        settings.GraphicsQuality = GraphicsQuality.Plain;
        settings.SetRegisteredForNotifications(false);
        (settings.EnableShadows, settings.EnablePostEffects, settings.RenderScale) = (false, false, 0.8f);
        settings.SetFeatureToggle(FeatureToggle.ShowFps, true);
        settings.SetFeatureToggle(FeatureToggle.UnequipItems, true);
        // Switched on and off again: the last choice has to win, not the first.
        settings.SetFeatureToggle(FeatureToggle.UnequipItems, false);
        settings.SetFeatureToggle(FeatureToggle.AutoPlay, false);

        // Stands for the next start; it knows only what the first object has stored.
        Settings again = new() { AllowCheatMode = true };
        Assert.Equal((0, BattleSpeed.Faster, GraphicsQuality.Plain, false), (again.GetSoundVolume(), again.GetGameSpeed(), again.GraphicsQuality, again.ShowsNotices));
        Assert.Equal((true, false), (again.IsFeatureToggleEnabled(FeatureToggle.ShowFps), again.IsFeatureToggleEnabled(FeatureToggle.UnequipItems)));
        // UseAntiAlias was not touched, so it shows that changing its neighbours leaves a default
        // alone.
        Assert.Equal((false, false, true, 0.8f), (again.EnableShadows, again.EnablePostEffects, again.UseAntiAlias, again.RenderScale));
        // Reads the same file without AllowCheatMode. What developers chose has no effect then:
        // shadows are on, the scale is 1 instead of 0.8, ShowFps is off and AutoPlay is on.
        Settings ofPlayers = new();
        Assert.Equal((false, true), (again.IsFeatureToggleEnabled(FeatureToggle.AutoPlay), ofPlayers.IsFeatureToggleEnabled(FeatureToggle.AutoPlay)));
        Assert.Equal((false, true, 1), (ofPlayers.IsFeatureToggleEnabled(FeatureToggle.ShowFps), ofPlayers.EnableShadows, ofPlayers.RenderScale));
    }

    /// <summary>Whatever is chosen counts at once, and after a start.</summary>
    [Fact]
    public void EachChoiceLasts()
    {
        List<string> idle = [];
        // Finds the setters by reflection, so a new one is tested without being listed. Ignoring
        // case takes in both SetX methods and set_X of properties. An init-only property carries a
        // required modifier on its setter's return value and is left out by that.
        foreach (var choice in typeof(Settings).GetMethods(BindingFlags.Instance | BindingFlags.Public).Where(it => it.Name.StartsWith("Set", StringComparison.OrdinalIgnoreCase) && it.GetParameters().Length > 0
            && !it.ReturnParameter.GetRequiredCustomModifiers().Any() && it.Name is not (nameof(Settings.SetCheatMode) or nameof(Settings.SetFeatureToggle) or "set_QualityReduced")))
        {
            Settings settings = new() { AllowCheatMode = true };
            HashSet<string> answers = [];
            foreach (var value in Examples(choice.GetParameters()[0].ParameterType))
            {
                // The first parameter gets the example and all others get true, so a setter with a
                // further parameter that is not a bool would make this call fail.
                choice.Invoke(settings, [value, .. choice.GetParameters().Skip(1).Select(_ => true)]);
                // Ask calls the public methods of Settings that return something and take nothing
                // but bools, and joins their names and answers as JSON. A new getter is therefore
                // compared without more work.
                answers.Add(Ask(settings));
                Assert.Equal(Ask(settings), Ask(new() { AllowCheatMode = true }));
            }
            // Fewer than two different answers mean that the choice changes nothing anyone can ask
            // for.
            if (answers.Count < 2) idle.Add(choice.Name);
        }
        // Names are gathered first, so one run reports all idle setters together.
        Assert.Empty(idle);

        // At least two values must remain different after any clamping: of 0.3, 1 and 2 the first
        // two do even if 1 is the limit. A type not named here needs a constructor without
        // parameters, or it needs examples of its own.
        static IEnumerable<object> Examples(Type type) =>
            type == typeof(bool) ? [true, false, true] : type == typeof(float) ? [0.3f, 1f, 2f] : type == typeof(DateTime) ? [new DateTime(2026, 12, 24), new DateTime(2026, 12, 25)]
            : type.IsEnum ? Enum.GetValues(type).Cast<object>().Reverse() : type == typeof(List<string>) ? [new List<string> { "a" }, new List<string> { "b" }] : [Activator.CreateInstance(type)!, null!];
    }

    /// <summary>All that anybody may want to know.</summary>
    private static string Ask(Settings settings) => string.Join('\n', typeof(Settings).GetMethods(BindingFlags.Instance | BindingFlags.Public)
        .Where(it => Array.TrueForAll(it.GetParameters(), of => of.ParameterType == typeof(bool)) && it.DeclaringType == typeof(Settings) && it.ReturnType != typeof(void) && it.Name is not nameof(Settings.ReduceQuality))
        .Select(it => $"{it.Name} {Newtonsoft.Json.JsonConvert.SerializeObject(it.Invoke(settings, [.. it.GetParameters().Select(_ => false)]))}"));

    /// <summary>A trailer hides what players need, and ends with the window.</summary>
    [Fact]
    public void ToolsAndTrailersLeaveThePlayersChoicesAlone()
    {
        Settings settings = new() { AllowCheatMode = true };
        settings.SetGameSpeed(BattleSpeed.Faster);
        settings.SetFeatureToggle(FeatureToggle.BattleUI_HideHealthBars, true);
        // The state of the file before the trailer and the tool; nothing after this line may
        // change it.
        var saved = System.IO.File.ReadAllText(File);
        ReplayScene.HideForTrailer(settings, isTrailer: true);
        // A change in the middle of a trailer counts for the trailer only. It must not get into
        // the file.
        settings.SetFeatureToggle(FeatureToggle.BattleUI_HideTurnChange, false);
        // The trailer hides the top bar, which the player had not asked for, and puts aside the
        // player's own choice about health bars.
        Assert.Equal((true, false, false), (IsOn(FeatureToggle.BattleUI_HideTopBar), IsOn(FeatureToggle.BattleUI_HideTurnChange), IsOn(FeatureToggle.BattleUI_HideHealthBars)));
        ReplayScene.HideForTrailer(settings, isTrailer: false);
        // Both are back to what the player had.
        Assert.Equal((false, true), (IsOn(FeatureToggle.BattleUI_HideTopBar), IsOn(FeatureToggle.BattleUI_HideHealthBars)));

        // Static, so it would stop later tests from saving too if the finally block did not reset
        // it.
        Settings.IsOnlyRead = true;
        try
        {
            Settings tool = new();
            Assert.Equal(BattleSpeed.Faster, tool.GetGameSpeed());
            // Must neither fail nor be written, though reading the stored speed works.
            tool.SetGameSpeed(BattleSpeed.Fastest);
        }
        finally { Settings.IsOnlyRead = false; }
        Assert.Equal(saved, System.IO.File.ReadAllText(File));

        bool IsOn(FeatureToggle toggle) => settings.IsFeatureToggleEnabled(toggle);
    }

    [Fact]
    public void TheGameTakesNobodysChoiceOfPicturesBack()
    {
        Settings settings = new() { GraphicsQuality = GraphicsQuality.Plain };
        // Plain was chosen by hand, so the answer is no and the choice stays.
        Assert.Equal((false, GraphicsQuality.Plain), (settings.ReduceQuality(), settings.GraphicsQuality));
    }

    /// <summary>
    /// CheatMode is on in both cases. The stored wish alone must not open the tools.
    /// </summary>
    [Theory, InlineData(true), InlineData(false)]
    public void OnlyDevelopersHaveTheirTools(bool isForDevelopers) => Assert.Equal(isForDevelopers, new Settings { AllowCheatMode = isForDevelopers, CheatMode = true }.IsCheatModeEnabled());

    [Theory]
    [InlineData("{\"featuresToggles\":{\"GoneLongAgo\":true},\"silentMode\":true}", true)]
    [InlineData("no JSON", false)]
    public void OldAndDamagedFilesDoNoHarm(string content, bool isSilent)
    {
        System.IO.File.WriteAllText(File, content);
        Settings settings = new() { AllowCheatMode = true };
        // The setting beside the unknown toggle must survive; unreadable text gives the default
        // instead.
        Assert.Equal(isSilent, settings.IsSilentModeEnabled());
        // Looked up before any setter has run, so merely loading has to clean the file. The second
        // look makes sure that saving does not bring the name back.
        Assert.DoesNotContain("GoneLongAgo", System.IO.File.ReadAllText(File), StringComparison.Ordinal);
        settings.SetScreenShake(0.5f);
        Assert.DoesNotContain("GoneLongAgo", System.IO.File.ReadAllText(File), StringComparison.Ordinal);
    }

    [Theory, InlineData("-1"), InlineData("9223372036854775807"), InlineData("1e300"), InlineData("\"odd\""), InlineData("null"), InlineData("{\"odd\":null}")]
    public void AnOddValueKeepsNobodyFromPlaying(string value)
    {
        // Puts the same odd value into each field in turn, whatever its type. Nothing is asserted,
        // for the test passes if reading, asking, applying the graphics and starting the uploader
        // all go without an exception.
        foreach (var field in typeof(SettingsData).GetFields())
        {
            System.IO.File.WriteAllText(File, $"{{\"{field.Name}\":{value}}}");
            Settings settings = new() { AllowCheatMode = true };
            Ask(settings);
            settings.ApplyGraphics();
            _ = new LowMemoryLogUploader(Placeholder.Of<ILogUploadManager>(), settings, new(), new NullLogger(), Placeholder.Of<ITracking>());
        }
    }

    /// <summary>Somebody else has the file, such as a backup. The game begins all the same, and leaves it as it is.</summary>
    [Fact]
    public void AFileThatCannotBeReadKeepsNobodyFromPlaying()
    {
        new Settings().SetGameSpeed(BattleSpeed.Fastest);
        Settings meanwhile;
        // FileShare.None makes the constructor's read fail. The lock is gone again before the next
        // line, so a save would be possible there.
        using (new FileStream(File, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) meanwhile = new();
        meanwhile.SetScreenShake(0.5f);
        // The object that could not read has the default speed. Its later change of the screen
        // shake must not write that default over the stored one.
        Assert.Equal((BattleSpeed.Normal, BattleSpeed.Fastest), (meanwhile.GetGameSpeed(), new Settings().GetGameSpeed()));
    }

    /// <summary>A developer's choice would lead nowhere after an update.</summary>
    [Theory, InlineData("known", false), InlineData("gone", true)]
    public void RulesThatABuildNoLongerHasAreNotChosenAnyMore(string variation, bool isForgotten)
    {
        Settings settings = new() { AllowCheatMode = true };
        settings.SetGameConfigOverride([variation], false);
        settings.RemoveInvalidGameConfigOverride(new() { gameConfigs = [new() { variations = ["known"] }] });
        // Asks a new object, so forgetting the rules has to be stored and not only done in memory.
        Assert.Equal(isForgotten, new Settings { AllowCheatMode = true }.GetGameConfigOverride() is null);
    }

    /// <summary>The system ends games without asking when memory is short. Whoever was left or closed properly was not ended so.</summary>
    [Theory]
    [InlineData(false, 1), InlineData(true, 0)]
    public void AGameThatWasEndedForLackOfMemorySendsItsLogOnce(bool wasClosed, int sent)
    {
        GlobalValuesDTO rules = new() { lowMemoryWarningLogUploadThresholdMb = 0 };
        Uploads uploads = new();
        // Each Start is one run of the game. The runs share nothing but the settings file and the
        // recorder.
        LowMemoryLogUploader before = Start();
        before.OnLowMemoryWarning();
        // A proper end takes back the mark that the warning has left.
        if (wasClosed) before.OnQuit();
        // The run that gets the warning sends nothing itself, as it does not know yet whether it
        // will be ended.
        Assert.Empty(uploads.Reasons);
        Start();
        // The second start after the end must find the mark used up, which keeps the count at 1.
        Start();
        Assert.Equal(sent, uploads.Reasons.Count);

        LowMemoryLogUploader Start() => new(uploads, new Settings(), rules, new NullLogger(), new TrackingProxy());
    }

    /// <summary>A crash mostly follows other faults, whose logs have gone out just before.</summary>
    [Theory]
    [InlineData("It fell", true, 1), InlineData("It fell", false, 0)]
    [InlineData("InvalidOperationException: The process already finished.", true, 0)]
    public void ACrashIsToldRightAfterAnotherFault(string message, bool mayTell, int told)
    {
        Waiting waiting = new();
        LogAutoUploadManager manager = new(waiting, new Uploads(), new(waiting), mayTell);
        // Uses up whatever pause there is between logs, to show that a crash does not wait for it.
        manager.UploadClientLogs("another fault");
        manager.UploadCrash(message, "at Cliff.Edge()", "");
        // The game closes.
        manager.shouldUploadLogs = false;
        // The same message once more while closing. The count at the end would be 2 if this one
        // went through.
        manager.UploadCrash(message, "at Cliff.Foot()", "");
        // Counts crash logs with this message only, so the log of the other fault does not disturb
        // it.
        Assert.Equal(told, waiting.Uploads.Count(it => it.logCategory == LogMetadata.LogCategory.CrashLog && it.errorMessage == message));
    }

    [Fact]
    public void ACrashIsToldAlsoWhenThePlayersStateAndStatisticsAreBroken()
    {
        Waiting waiting = new();
        CrashLogManager crashes = new(waiting);
        // Whatever the crash report asks of tracking throws, and so does the source of the
        // player's state on the next line. The report has to go out without either.
        crashes.SetTrackingService(Answers.Create<ITracking>((_, _) => throw new InvalidOperationException("broken")));
        new LogAutoUploadManager(waiting, new LogUploadManager(waiting, new NullLogger(), () => throw new InvalidOperationException("broken")), crashes, true).UploadCrash("It fell", "at Cliff.Edge()", "");
        Assert.Contains(waiting.Uploads, it => it.logCategory == LogMetadata.LogCategory.CrashLog);
    }

    /// <summary>So many logs are enough for a day, and one that has yet to go out tells of all faults until then.</summary>
    [Theory, InlineData(-1, true), InlineData(0, false)]
    public void AFaultThatGoesOnIsToldAFewTimesADay(int dayOfLast, bool isTold)
    {
        // Five logs went out at noon of the day before or of the same day. The day is the player's
        // local one: yesterday's five no longer count, today's five use it up.
        Waiting waiting = new();
        (waiting.UploadInfos.clientLogs.lastUploadTime, waiting.UploadInfos.clientLogs.timesToday) = (TimeManager.CurrentClientTimeUtcNoTimeTravel().ToLocalTime().Date.AddDays(dayOfLast).AddHours(12).ToUniversalTime(), 5);
        LogAutoUploadManager manager = new(waiting, new Uploads(), new(waiting), isAllowed: true);
        Assert.Equal(isTold, manager.UploadClientLogs("fault"));
        // Put in by hand, because the Uploads recorder passes nothing on to this list. From now on
        // even the case with a fresh day is refused.
        waiting.TagLogForUpload("game.log", LogMetadata.LogCategory.ClientLog);
        Assert.False(manager.UploadClientLogs("fault"));
    }

    /// <summary>
    /// Keeps what it is given and never sends it, so a category stays waiting once something was
    /// added.
    /// </summary>
    private sealed class Waiting : ILogUploadService
    {
        public readonly List<LogUpload> Uploads = [];
        public UploadInfos UploadInfos { get; } = new();
        public bool IsWaiting(LogMetadata.LogCategory category) => Uploads.Exists(it => it.logCategory == category);
        public void TagLogForUpload(LogUpload upload) => Uploads.Add(upload);
    }

    /// <summary>
    /// Records only the reasons for client logs; the other operations do nothing.
    /// </summary>
    private sealed class Uploads : ILogUploadManager
    {
        public readonly List<string> Reasons = [];
        public void UploadClientLogs(string uploadReason, string? eventId = null, List<string>? extraLogFilePaths = null) => Reasons.Add(uploadReason);
        public void UploadUserProgression() { }
        public void UploadUserProgression(string userProgressionDataJson) { }
        public void UploadReplay(string replayId, string replayData) { }
    }
}
