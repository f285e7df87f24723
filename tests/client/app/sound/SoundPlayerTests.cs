/*
 * Plays the game's moments through SoundPlayer and checks which Wwise events, banks, contexts and
 * reverbs result. Reading _player for the first time opens the world and loads the "general" and
 * "music" banks; tests that only look at data never read it. Time passes only when a test steps
 * the world, so WaitUntil, Wait and Step decide when loading, fading and unloading can happen.
 * Many tests read the bank manager or the logger through static access, which is why they touch
 * _player first or put the logger back at their end.
 */
using System.Reflection;
using Engine;
using KalnCore;

namespace KalnClient.Tests;

public sealed class SoundPlayerTests : IDisposable
{
    /// <summary>
    /// Holds what is expected for each moment; FindFault gets a key and the sounds heard, and
    /// returns null where they agree.
    /// </summary>
    private static readonly Diary _diary = new("client", "app", "sound", "SoundDiary.txt");

    /// <summary>
    /// Stays null until Open has run, which is why Dispose asks with a question mark.
    /// </summary>
    private World _world = null!;

    /// <summary>
    /// Made by the test itself. Otherwise whoever runs the tests waits for all that has begun in it, such as banks that are still read at its end, and no frame comes any
    /// more in which that could finish.
    /// </summary>
    private SoundPlayer _player => field ??= Open();

    /// <summary>
    /// The order matters: the world must exist before WaitUntil can step it, and the settings and
    /// the setup for "Sun" are given before anything waits for readiness. The two banks are awaited
    /// last, so a test starts with no loading of its own making under way.
    /// </summary>
    private SoundPlayer Open()
    {
        _world = new(new(540, 960));
        Art.ArtFamilies.Define();
        var player = SoundPlayer.GetOrCreate();
        player.InitSettings(new());
        player.InitSoundSetup(new(["Sun"]));
        WaitUntil(SoundPlayer.IsReady);
        WaitUntil(() => IsLoaded("general") && IsLoaded("music"));
        return player;
    }

    public void Dispose() => _world?.Dispose();

    /// <summary>
    /// Compares two lists without playing anything, so _player is not read and no world is opened.
    /// </summary>
    [Fact]
    public void EveryMomentHasASoundInTheBanks()
    {
        var known = Art.SoundList.Banks.SelectMany(bank => bank.Events).ToHashSet();
        SoundSetup setup = new(["Sun"]);
        var fields = typeof(SoundSetup).GetFields();
        // Each field gives its event names according to its type; a field of another type, or one
        // that is null, gives none. A missing name inside a known type stays in the list as null,
        // so that the last assertion finds it, as with a button setup that has no click sound.
        var events = fields.Select(field => field.GetValue(setup)).SelectMany(value => value switch
        {
            SoundEvent it => [it.wwiseEvent], StoppableSound it => [it.play], IEnumerable<SoundEvent> list => list.Select(it => it.wwiseEvent),
            List<ButtonSoundSetup> buttons => buttons.Select(it => it.SoundEvents.ClickSoundEvent?.wwiseEvent), _ => Array.Empty<string?>(),
        }).ToList();
        // Without this the test would also pass if the fields no longer matched the switch and the
        // list came out empty.
        Assert.True(events.Count > 100);
        Assert.DoesNotContain(events, it => it == null || !known.Contains(it));
    }

    /// <summary>What is heard at each moment, and whether the music goes on.</summary>
    [Fact]
    public void EachMomentHasItsSound()
    {
        // Reading the property opens the player, which has to happen before the bank manager is
        // asked for below.
        _ = _player;
        // With all banks in memory a moment can be heard in the very next frame; otherwise a sound
        // that first had to load its bank would be missed.
        foreach (var it in Art.SoundList.Banks) WwiseSoundBankManager.Get()!.LoadBank(it.Bank);
        WaitUntil(() => Art.SoundList.Banks.All(it => IsLoaded(it.Bank)));
        // This is the manager's own list and changes as sounds come and go, so it is fetched once
        // and copied wherever a state has to be kept.
        var all = (List<WwiseSoundManager.PlayingEvent>)Get("_playingEvents")!;
        List<string> faults = [];
        // Moments are found by reflection, so a new public void method whose name begins with On
        // or Play is tested without being listed here. The single | binds more tightly than &&, so
        // both names are subject to the void condition.
        foreach (var moment in typeof(SoundPlayer).GetMethods(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly).Where(it => it.ReturnType == typeof(void) && it.Name.StartsWith("On", StringComparison.Ordinal) | it.Name.StartsWith("Play", StringComparison.Ordinal)))
        {
            // A method without parameters runs once, with null standing for no argument. One with
            // a single parameter runs for each example of its type, so a bool gives two runs.
            // Methods with more parameters, or with a type that has no examples, are passed over.
            if (moment.GetParameters() is { Length: > 1 } || (moment.GetParameters() is [var parameter] ? Examples(parameter.ParameterType) : [null]) is not { Count: > 0 } examples) continue;
            foreach (var example in examples)
            {
                // Each example begins with the map music playing, so a moment that stops it shows,
                // and what the example before did to the music does not matter.
                Sounds.PlayMusic("musicMap");
                _world.Step(1 / 30f);
                var before = all.ToHashSet();
                moment.Invoke(_player, example == null ? [] : [example]);
                _world.Step(1 / 30f);
                // Only what was absent from the copy counts. Sorting makes the entry independent
                // of the order in which the sounds began.
                List<string> heard = [.. all.Where(it => !before.Contains(it)).Select(it => $"{it.category} {it.wEvent}").Order(StringComparer.Ordinal)];
                if (Get("_currentMusic") == null) heard.Add("the music before ends");
                // The key is the method's name, followed by the argument if there is one, such as
                // "OnSomething True". Faults are gathered, so one run shows them all.
                if (_diary.FindFault($"{moment.Name}{(example == null ? "" : $" {example}")}", heard) is { } fault) faults.Add(fault);
            }
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        object? Get(string field) => typeof(WwiseSoundManager).GetField(field, BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(Sounds);
        // SoundContext is left out although it is an enum, so methods that take only a context are
        // not run here.
        static List<object?> Examples(Type type) => type == typeof(int) ? [0, 1, 2, 3] : type == typeof(bool) ? [true, false] : type.IsEnum && type != typeof(SoundContext) ? [.. Enum.GetValues(type)] : [];
    }

    /// <summary>
    /// Follows two banks through overlapping holds: "battle" belongs to the battle context, and
    /// "jingles" is still needed by the hero details when the battle ends.
    /// </summary>
    [Fact]
    public void BanksStayAsLongAsAnybodyNeedsThem()
    {
        _player.OnEnterContext(SoundContext.Battle);
        _player.OnEnterContext(SoundContext.HeroDetails);
        WaitUntil(() => IsLoaded("battle") && IsLoaded("jingles"));
        _player.OnExitContext(SoundContext.Battle);
        // The battle is entered again after 0.05 s, before its bank has gone. The 0.3 s that
        // follow would be enough for the unloading, so a bank that is still there shows that the
        // return called it off.
        _world.Wait(0.05f);
        _player.OnEnterContext(SoundContext.Battle);
        _world.Wait(0.3f);
        Assert.True(IsLoaded("battle"));
        _player.OnExitContext(SoundContext.Battle);
        _world.Wait(0.3f);
        Assert.Equal((false, true), (IsLoaded("battle"), IsLoaded("jingles")));
        // A call that comes in holds back what would go, however many let go of it.
        WwiseSoundBankManager.Get()!.LoadBank("jingles");
        // At this point "jingles" is held twice, by the context and by the call above. Both holds
        // are given up during the interruption, yet the bank goes only after the interruption has
        // ended.
        Sounds.OnIosInterruption(true);
        WwiseSoundBankManager.Get()!.UnloadBank("jingles");
        _player.OnExitContext(SoundContext.HeroDetails);
        _world.Wait(0.3f);
        Assert.True(IsLoaded("jingles"));
        Sounds.OnIosInterruption(false);
        _world.Wait(0.1f);
        Assert.False(IsLoaded("jingles"));

        // A jingle brings its bank and takes it away again.
        _player.OnRaidShort();
        WaitUntil(() => Sounds.IsEventPlaying("raidShortJingle"));
        Assert.True(IsLoaded("jingles"));
        // Nobody unloads the bank here: it has to go by itself once the jingle no longer needs it.
        WaitUntil(() => !IsLoaded("jingles"));
    }

    [Fact]
    public void DevelopersHearTheSoundsOfBattlesOutsideOfThem()
    {
        _player.ToggleDebugSequence();
        WaitUntil(() => Sounds.IsEventPlaying("unitSelected"));
        _player.ToggleDebugSequence();
        // No frame runs between the second toggle and this check, so the bank has to be given up
        // within the call itself.
        Assert.False(IsLoaded("battle"));
    }

    /// <summary>A test run waits for everything that its tests have begun and that comes back to them.</summary>
    [Fact]
    public void NobodyWaitsForBanksThatAreStillBeingRead()
    {
        // The test ends on purpose while the bank is being read, so Dispose meets a load that is
        // not finished.
        _player.OnEnterContext(SoundContext.Battle);
        Assert.True(WwiseSoundBankManager.Get()!.IsLoadingBank("battle"));
    }

    [Fact]
    public void WhoeverLeavesBeforeTheBankIsReadMissesNothing()
    {
        _ = _player;
        var (banks, log) = (WwiseSoundBankManager.Get()!, Fake<IKalnLogger>.New());
        // Set only after the player has opened, so that warnings from opening it are not counted.
        KalnViewLogger.SetLogger(log.Object);
        try
        {
            banks.LoadBank("chests");
            // The sound is asked for while its bank is still loading, and the bank is let go
            // before it arrives. Neither may leave a warning in the log.
            _player.OnChestOpen();
            banks.UnloadBank("chests");
            WaitUntil(() => !banks.IsLoadingBank("chests"));
            _world.Wait(0.1f);
        }
        finally
        {
            // The logger is static, so it is taken out even when the wait fails; otherwise later
            // tests would write into this fake.
            KalnViewLogger.SetLogger(null);
        }
        Assert.DoesNotContain(log.Calls, call => call.Arguments.Contains(LogLevel.Warning));
    }

    [Fact]
    public void MusicAndAmbienceFollowThePlace()
    {
        _player.PlayMainTheme();
        _player.OnHomeScreen();
        WaitUntil(() => Playing() == "ambienceHome musicMap");
        // The ambience of another place takes its time to come; the last wish counts.
        _player.UpdateCampaignScreenAmbience("campaign2", false);
        // Both wishes come within one frame, and only the ambience for "campaign3" may be heard in
        // the end. The music changes independently of it.
        _player.UpdateCampaignScreenAmbience("campaign3", false);
        _player.PlayWinMusic();
        WaitUntil(() => Playing() == "ambienceChapter2 musicWin");
        _player.UpdateCampaignScreenAmbience("elite2", false);
        _player.StopPlaying(SoundCategory.Music);
        // Stopping the music leaves the ambience alone, so the empty result also needs "elite2" to
        // have ended the chapter's ambience.
        WaitUntil(() => Playing() == "");

        // Names are joined in the order of this list, not in the order in which they began, so the
        // expected strings are alphabetical.
        string Playing() => string.Join(" ", ((string[])["ambienceChapter1", "ambienceChapter2", "ambienceHome", "musicMap", "musicWin"]).Where(Sounds.IsEventPlaying));
    }

    [Fact]
    public void NothingNewBeginsWhereNobodyListens()
    {
        _player.PlayMainTheme();
        WaitUntil(() => Sounds.IsEventPlaying("musicMap"));
        _player.SetHeadlessMode(true);
        _player.PlayQuillmarkJingle();
        _player.OnMeterFilling();
        _player.UpdateHomeScreenAmbience("unknown");
        // The one event left is the music that began before headless mode: the mode keeps new
        // sounds from starting but does not end those that play.
        Assert.Equal(1, Sounds.GetNumPlayingEvents());
        _player.SetHeadlessMode(false);
        _player.PlayQuillmarkJingle();
        WaitUntil(() => Sounds.IsEventPlaying("quillmarkJingle"));

        _player.SetSoundVolume(-80);
        // Only the volume of the sounds was lowered, so the music must not count as off.
        Assert.Equal((true, false), (_player.IsSoundOff(), _player.IsMusicOff()));
    }

    /// <summary>The window tells that it lies behind another one.</summary>
    [Fact]
    public void NobodyHearsAGameThatIsNotLookedAt()
    {
        var tell = typeof(SoundPlayer).GetMethod("OnFocused", BindingFlags.Instance | BindingFlags.NonPublic)!;
        // Select runs its steps one after the other while Assert.Equal reads them, so each answer
        // is taken directly after its own call.
        Assert.Equal([true, false, true], ((bool[])[true, false, true]).Select(isLookedAt =>
        {
            tell.Invoke(_player, [isLookedAt]);
            return !SoundBanks.OutputPaused;
        }));
    }

    private sealed class Window : KalnBasePopup;

    [Fact]
    public void APopupThatGoesLeavesTheSoundToTheOneBelow()
    {
        // Reading _player opens the world before the scene objects are made.
        Assert.True(_player != null);
        Window below = new SceneObject("Below").Add<Window>(), above = new SceneObject("Above").Add<Window>();
        _player.OnPopupShow(below);
        _player.OnPopupShow(above);
        _player.OnPopupHide(above);
        // The upper popup has gone but the lower one is still shown, so the context has to outlast
        // the first hide and end with the second.
        Assert.True(Sounds.IsInContext(SoundContext.Popup));
        _player.OnPopupHide(below);
        Assert.False(Sounds.IsInContext(SoundContext.Popup));
    }

    [Fact]
    public void AHallEchoesOnlyAsLongAsItsHeroIsLookedAt()
    {
        _player.OnEnterContext(SoundContext.HeroDetails);
        _player.UpdateUnitCardReverb("Sun", "anybody");
        Assert.Equal("Hall", Sounds.currentReverbState);
        // Nobody resets the reverb directly; leaving the context has to bring back the default.
        _player.OnExitContext(SoundContext.HeroDetails);
        Assert.Equal(Sounds.defaultReverbState, Sounds.currentReverbState);
    }

    [Fact]
    public void ButtonsSoundLikeOthersUnlessTheyAreToldOtherwise()
    {
        var player = _player;
        // Has to come before the first click is sent, because Heard only raises Button.AnyClicked
        // and relies on a listener to play the sound.
        ButtonSounds.Start();
        var button = new SceneObject("Button", typeof(RectTransform)).Add<Button>();
        Assert.Equal("buttonGeneralClick", Heard());
        // A reason for being grey and a name at rest do not change the click; only Tell, further
        // down, makes it a tooltip's.
        button.TellWhyNot(() => "why it is grey").NameAtRest("its name");
        Assert.Equal("buttonGeneralClick", Heard());
        button.Tell(() => { });
        Assert.Equal("buttonTooltipClick", Heard());
        // From here on a preset decides, although the button still has its tooltip. Each call
        // changes the type on the same button, so the order of these steps is part of the test.
        KalnClickablePreset.On(button, ButtonSoundType.None);
        Assert.Equal("", Heard());
        KalnClickablePreset.On(button, ButtonSoundType.Custom).CustomOnClickSoundEvent = player.soundSetup.questClaim;
        Assert.Equal("questClaim", Heard());
        KalnClickablePreset.On(button, ButtonSoundType.Dynamic).SetSounds(ButtonSoundGlobalConfigType.Tooltip);
        Assert.Equal("buttonTooltipClick", Heard());

        string Heard()
        {
            Button.AnyClicked.Send(button);
            var heard = string.Join(" ", ((string[])["buttonGeneralClick", "buttonTooltipClick", "questClaim"]).Where(Sounds.IsEventPlaying));
            // Waits for silence, so that the sound of one click is not counted again with the
            // next.
            WaitUntil(() => Sounds.GetNumPlayingEvents() == 0);
            return heard;
        }
    }

    [Fact]
    public void AnimationsPlayAndEndTheirSounds()
    {
        // The first event loops until it is stopped, while the second ends by itself. That lets
        // the test tell a stop from a sound that has simply run out.
        SoundEvent loop = new() { Name = "loop", wwiseEvent = "meterFillLoop" }, end = new() { Name = "end", wwiseEvent = "meterFinished" };
        var marks = _player.SceneObject.Add<PlayAnimationSoundEvent>();
        (marks.PlayAnimationSound, marks.StopAnimationSound) = (loop, end);
        marks.PlaySoundOnAnimation();
        Assert.True(Sounds.IsEventPlaying("meterFillLoop"));
        marks.StopSoundOnAnimation();
        WaitUntil(() => Sounds.GetNumPlayingEvents() == 0);

        var named = _player.SceneObject.Add<MetaAnimationSounds>();
        // Two entries share the name "open", and both have to play, hence the count of 2 below. An
        // unknown name plays nothing and does not throw.
        named.sounds.AddRange([new("open", end), new("open", loop), new("close", end)]);
        named.PlayMetaSound("unknown");
        Assert.Equal(0, Sounds.GetNumPlayingEvents());
        named.PlayMetaSound("open");
        Assert.Equal(2, Sounds.GetNumPlayingEvents());
    }

    [Fact]
    public void ObjectsAreHeardWhenTheyComeAndGo()
    {
        Assert.True(_player != null);
        var thing = new SceneObject("Thing").Add<PlaySoundEffect>();
        (thing.Sound, thing.StopOnDisable) = (new() { play = "meterFillLoop" }, true);
        // The sound is assigned before this step, since the component plays only once a frame has
        // run.
        _world.Step();
        Assert.True(Sounds.IsEventPlaying("meterFillLoop"));
        thing.SceneObject.SetActive(false);
        WaitUntil(() => Sounds.GetNumPlayingEvents() == 0);
        thing.SceneObject.SetActive(true);
        _world.Step();
        // Switching the object on again does not repeat the sound, which belongs to its first
        // start only.
        Assert.Equal(0, Sounds.GetNumPlayingEvents());

        var sparks = new SceneObject("Sparks").Add<ParticleSystem>();
        // With no particles of its own, the system emits only what the test asks for.
        sparks.Rate = (0, 0);
        var sound = new SceneObject("Sound").Add<PlaySoundEffectOnParticleEmit>();
        (sound.soundEffect, sound.ParticleSystem) = ("meterFinished", sparks);
        sparks.Emit(3);
        _world.Step();
        _world.Step();
        // Three particles that come in one burst make one sound, not three.
        Assert.Equal(1, Sounds.GetNumPlayingEvents());
    }

    [Fact]
    public void EventsAreHeardOnceForEachTimeThatTheyAreMeantFor()
    {
        // A loop does not end by itself, so the number of playing events below is the number of
        // starts so far.
        SoundEvent loop = new() { Name = "loop", wwiseEvent = "meterFillLoop" };
        Assert.True(_player != null);
        var thing = new SceneObject("Thing").Add<GameObjectTriggeredPlaySoundEffect>();
        thing.SoundEvent = loop;
        _world.Step();
        thing.SceneObject.SetActive(false);
        thing.SceneObject.SetActive(true);
        _world.Step();
        Assert.Equal(1, Sounds.GetNumPlayingEvents());
        thing.PlayOnDestroy = true;
        EngineObject.Destroy(thing.SceneObject);
        _world.Step();
        // Destroying the object adds a second loop and leaves the first one playing.
        Assert.Equal(2, Sounds.GetNumPlayingEvents());

        // Two bursts that follow each other quickly are one.
        var sparks = new SceneObject("Sparks").Add<ParticleSystem>();
        sparks.Rate = (0, 0);
        var sound = new SceneObject("Sound").Add<ParticleSystemTriggeredPlaySoundEffect>();
        (sound.SoundEvent, sound.ParticleSystemObjects, sound.CoolDown) = (loop, [sparks], 0.5f);
        // Two loops play already. The first burst makes 3. The second comes 0.2 s later, within
        // the cooldown of 0.5 s, and adds nothing. The third comes 0.7 s after the first and makes
        // 4.
        foreach (var (pause, heard) in ((float, int)[])[(0.2f, 3), (0.5f, 3), (0.1f, 4)])
        {
            sparks.Emit(3);
            _world.Wait(pause);
            Assert.Equal(heard, Sounds.GetNumPlayingEvents());
        }

        SceneObject place = new("Place");
        // The place is inactive while the loader is added, so the loader has its bank's name
        // before it is switched on.
        place.SetActive(false);
        place.Add<WwiseSoundBankLoader>().soundBank = "chests";
        place.SetActive(true);
        WaitUntil(() => IsLoaded("chests"));
        EngineObject.Destroy(place);
        _world.Wait(0.1f);
        Assert.False(IsLoaded("chests"));
    }

    [Fact]
    public void SoundsOfTheEngineEndByTheirKind()
    {
        var manager = _player.SceneObject.Add<SoundManager>();
        SceneObject template = new("Hum");
        template.Add<AudioSource>().Loop = true;
        SoundEvent hum = new() { Name = "hum" };
        // This event names no Wwise event; its sound is a scene object with an AudioSource, which
        // SoundManager plays.
        hum.soundContainers.Add(new() { sounds = [new() { sound = template, category = SoundCategory.Effect, chance = 1 }] });
        _player.PlaySfx(hum);
        Assert.True(manager.IsLoopingSfxPlaying(hum));
        manager.StopEffects();
        // The effect gets half a second to end, as it need not stop in the frame of the call.
        _world.Wait(0.5f);
        Assert.False(manager.IsLoopingSfxPlaying(hum));
    }

    [Fact]
    public void OffersAreSilentWhileAnAbilityIsShown()
    {
        Assert.True(_player != null);
        var shop = Pieces.Layer("Shop").Add<ShopSoundHandler>();
        // The source lies below the shop's layer, where the handler has to find it without being
        // told of it.
        var offer = Pieces.Panel("", shop, Align.MiddleCenter, 0, 0, 100, 100).SceneObject.Add<AudioSource>();
        (offer.Clip, offer.Loop) = (new(new float[4410], 44100), true);
        List<bool> heard = [];
        Listen();
        shop.OnAbilityPreviewStart();
        Listen();
        shop.OnAbilityPreviewEnd();
        Listen();
        Assert.Equal([true, false, true], heard);

        void Listen()
        {
            _world.Wait(0.1f);
            // Either a stopped source or one with no volume counts as silent, so the test does not
            // depend on how the shop silences it.
            heard.Add(offer is { Playing: true, Volume: > 0 });
        }
    }

    [Fact]
    public void MetersAreHeardUntilTheLastIsFull()
    {
        _player.OnMeterFilling();
        _player.OnMeterFilling();
        // The second meter joins the loop that is already playing instead of starting another.
        Assert.Equal(1, Sounds.GetNumPlayingEvents());
        _player.StopMeter();
        _player.OnMeterFinishedFilling();
        WaitUntil(() => Sounds.IsEventPlaying("meterFinished"));
        // Two meters were begun and one has stopped, so the loop goes on beside the sound of the
        // finished one. The second StopMeter ends it.
        Assert.True(Sounds.IsEventPlaying("meterFillLoop"));
        _player.StopMeter();
        WaitUntil(() => Sounds.GetNumPlayingEvents() == 0);
    }

    [Fact]
    public void ABankNeedsThoseThatHoldWhatItPlays()
    {
        var log = Fake<IKalnLogger>.New();
        KalnViewLogger.SetLogger(log.Object);
        // The cry of "battle" uses three recordings: 7 lies in the bank "voices", 8 is streamed
        // from its own file, and 9 is listed nowhere. So "battle" depends on "voices" alone, and 9
        // is logged as an error.
        var info = WwiseSoundBanksInfo.CreateFromJson("""
            {"SoundBanksInfo": {"SoundbankVersion": 150, "Unknown": 1, "SoundBanks": [
              {"Id": 1, "ShortName": "Init"},
              {"Id": 2, "ShortName": "voices", "Path": "banks/voices.bnk", "Media": [{"Id": 7, "Location": 0}, {"Id": 8, "Location": 2, "Streaming": true, "Path": "media/8.wem"}],
               "Events": [{"Name": "call", "MediaRefs": [{"Id": 7}]}]},
              {"Id": 3, "ShortName": "battle", "Events": [{"Name": "cry", "MediaRefs": [{"Id": 7}, {"Id": 9}, {"Id": 8}]}, {"Name": "call"}]}]}}
            """, new() { BanksInBuild = ["battle"], StreamedMusicInBuild = ["cry"] })!;
        KalnViewLogger.SetLogger(null);
        Assert.Equal(["voices"], info.GetDependencies("battle")!.dependantOnSoundBanks);
        Assert.Empty(info.GetDependencies("voices")!.dependantOnSoundBanks);
        // Both banks list "call", but only "voices" gives its media, and that is the bank
        // returned. An event that no bank lists gives a fixed text instead of null.
        Assert.Equal(("voices", "UNKNOWN BANK", 150), (info.GetBankForEvent("call"), info.GetBankForEvent("none"), info.GetSoundbankVersion()));
        // Recording 7 has no path of its own and "voices.txt" has an unknown ending, so both give
        // null.
        Assert.Equal(("banks/voices.bnk", "media/8.wem", null, null),
            (info.GetPathForFilename("voices.bnk"), info.GetPathForFilename("8.wem"), info.GetPathForFilename("7.wem"), info.GetPathForFilename("voices.txt")));
        Assert.Equal(3, info.GetRawData().SoundBanks.Length);
        // The settings name only "battle"; "voices" comes along because "battle" depends on it,
        // and "Init" is there without being asked for.
        Assert.Equal(["Init", "battle", "voices"], info.soundBanksInBuild);
        Assert.Equal(["8"], info.streamedMediaInBuild);
        // Nobody knows one recording of the cry. Those after it are still heard.
        Assert.Single(log.Calls, call => call.Arguments.Contains(LogLevel.Error) && $"{call.Arguments[0]}".EndsWith("Event cry of bank battle plays media 9, which no bank knows", StringComparison.Ordinal));
        Assert.Empty(info.dlcStreamedMedia);
        Assert.Equal(("banks/voices.bnk", "media/8.wem", null), (info.GetPathForFilename("voices.bnk"), info.GetPathForFilename("8.wem"), info.GetPathForFilename("voices.txt")));
        // Empty or broken text gives null and no exception, so callers have to check the result.
        Assert.Null(WwiseSoundBanksInfo.CreateFromJson("", new()));
        Assert.Null(WwiseSoundBanksInfo.CreateFromJson("{", new()));
    }

    /// <summary>
    /// Goes through _player, so the first use of it in a test opens the world as well.
    /// </summary>
    private WwiseSoundManager Sounds => _player.Get<WwiseSoundManager>()!;
    /// <summary>
    /// A bank that is still being read counts as not loaded, whatever IsBankLoaded says.
    /// </summary>
    private static bool IsLoaded(string bank) => WwiseSoundBankManager.Get()!.IsBankLoaded(bank) && !WwiseSoundBankManager.Get()!.IsLoadingBank(bank);

    /// <summary>Sounds are read and made beside the game.</summary>
    private void WaitUntil(Func<bool> isDone)
    {
        Beside.Wait(isDone, () => _world.Step(1 / 30f));
        // Asked again after the wait, so that a wait that ends without its result fails the test
        // here.
        Assert.True(isDone());
    }
}
