using Engine;
using KalnCore;
using KalnMeta;

namespace KalnClient.Tests;

/// <summary>What a player hears who goes through the menus.</summary>
public sealed class PageSoundsTests : IDisposable
{
    private readonly World _world = new(new(540, 960));

    public PageSoundsTests()
    {
        SoundPlayer.GetOrCreate().InitSettings(new());
        WaitUntil(() => SoundPlayer.IsReady() && WwiseSoundBankManager.Get() is { } banks && banks.IsBankLoaded("general") && !banks.IsLoadingBank("general"));
    }

    public void Dispose() => _world.Dispose();

    /// <summary>The points that arrive fill the bar: one sound for both, which ends with them or with the page.</summary>
    [Theory, InlineData(false), InlineData(true)]
    public void PointsAreHeardWhileTheyArrive(bool leaves)
    {
        var menus = new BattlePassesPage().Begin(BattlePassesPage.Quests);
        _world.Wait();
        _world.Tap("UI/QuestScreen_Claim");
        var sounds = Hear(0.6f, "meterFillLoop", "meterFinished");
        sounds.AddRange(Hear(2, () =>
        {
            if (leaves) menus.viewCommandExecutor.ToHome(true);
            else menus.Refresh();
        }, "meterFillLoop", "meterFinished"));
        // Gold that is counted meanwhile ends with a sound of its own.
        Assert.Equal(("meterFillLoop meterFinished", false), (string.Join(' ', sounds.Distinct()), IsHeard("meterFillLoop")));
    }

    [Fact]
    public void CountersAreHeardWhileTheirNumbersRun()
    {
        var menus = new KalnHomePage().Begin("New");
        _world.Wait();
        foreach (var (counter, resource) in ((ResourceBarContentType, ResourceType)[])[(ResourceBarContentType.Gold, ResourceType.gold), (ResourceBarContentType.Gems, ResourceType.gems)])
        {
            var gain = menus.viewCommandExecutor.QueueManualAnimationTriggeringOfResourceToBar(counter, 50)!;
            menus.Player.resourceProgression.AddResourceLocally(resource, 50);
            gain.Execute(new(270, 480, 0));
            // Its pictures still fly.
            Assert.Empty(Hear(0.3f, "meterFillLoop"));
        }
        Assert.Equal(["meterFillLoop", "meterFinished"], Hear(4, "meterFillLoop", "meterFinished"));
    }

    /// <summary>Whoever comes back hears the war again, and the page follows it.</summary>
    [Theory, InlineData(GuildWarsPage.Front), InlineData(GuildWarsPage.Zone)]
    public void AWarGoesOnAfterALookAtAHero(string state)
    {
        var menus = new GuildWarsPage().Begin(state);
        // On a busy machine its sound can be there in the frame in which the page opens, and nobody leaves one so soon.
        _world.Wait(1);
        WaitFor("ambienceGuildWars");
        var hero = menus.Player.UnitProgression.GetUnlockedUnits().First();
        SoundPlayer.Instance!.InitSoundSetup(new([hero.GetProperties().FactionId!]));
        menus.navigation.ToHeroDetails([hero], 0);
        // Nobody turns the figure.
        Assert.Empty(Hear(0.5f, "popupSlide"));
        WaitFor("ambienceHero");
        _world.Wait(1);
        menus.heroDetails.Get()!.HandleOnBackButtonPressed();
        WaitFor("ambienceGuildWars");
        menus.Player.GuildWarPhaseProgression.GetTeamData(FrontLineAffiliation.Enemy)!.timesWiped = 1;
        menus.Player.GuildWarPhaseProgression.NotifyStateChange();
        _world.Wait();
        Assert.False(menus.guildWarsWipeOutPopup.Get()!.IsHidden());
    }

    [Fact]
    public void WhatIsHeardAtHomeStaysThere()
    {
        var menus = new KalnHomePage().Begin("Rich");
        WaitFor("ambienceHome");
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
        WaitFor();
        menus.viewCommandExecutor.ToHome(false);
        WaitFor("ambienceHome");
    }

    /// <summary>Its words may wait for their page for long.</summary>
    [Fact]
    public void ALessonIsHeardWhenItIsSeen()
    {
        var menus = new KalnHomePage().Begin("New");
        TutorialManager lessons = new(menus.Player, SoundPlayer.Instance, menus, Placeholder.Of<ITracking>(), isTouchScreen: false);
        lessons.FollowTime(new SceneObject("Lessons").Add<CallbackGameObject>());
        var lesson = TutorialContent.Read(Newtonsoft.Json.Linq.JObject.Parse("""{ "lesson": { "steps": [{ "say": "Tutorials/upgrade_hero", "at": "CollectionHeroPotraitButton", "until": "press" }] } }""")).Single();
        lessons.StartTutorial(lesson, 0, out _, null, null);
        Assert.Empty(Hear(1, "tutorialPopupSFX"));
        menus.viewCommandExecutor.ToHeroCollectionTab(true);
        Assert.Equal(["tutorialPopupSFX"], Hear(2, "tutorialPopupSFX"));
    }

    private static WwiseSoundManager Sounds => SoundPlayer.Instance!.Get<WwiseSoundManager>()!;
    private static bool IsHeard(string sound) => Sounds.IsEventPlaying(sound);

    /// <summary>Sounds are read and made beside the game.</summary>
    private void WaitUntil(Func<bool> isDone) => Beside.Wait(isDone, () => _world.Step(1 / 30f));

    /// <summary>The one before takes its time to go.</summary>
    private void WaitFor(params string[] ambience) => WaitUntil(() => ((string[])["ambienceGuildWars", "ambienceHero", "ambienceHome"]).Where(IsHeard).SequenceEqual(ambience));

    private List<string> Hear(float seconds, params string[] sounds) => Hear(seconds, () => { }, sounds);

    /// <param name="then">What happens first, and may be heard at once.</param>
    /// <returns>Which of them begin, in their order.</returns>
    private List<string> Hear(float seconds, Action then, params string[] sounds)
    {
        List<string> begun = [];
        var last = sounds.Select(Sounds.GetPlayingEvent).ToList();
        then();
        for (var time = 0f; time < seconds; time += 1 / 30f)
        {
            _world.Step(1 / 30f);
            foreach (var (i, sound) in sounds.Index())
            {
                if (Sounds.GetPlayingEvent(sound) is { } now && now != last[i]) begun.Add(sound);
                last[i] = Sounds.GetPlayingEvent(sound);
            }
        }
        return begun;
    }
}
