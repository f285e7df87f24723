using Engine;
using KalnMeta;

namespace KalnClient.Tests;

public sealed class TutorialManagerTests : IDisposable
{
    readonly World _world = new(new(540, 960));
    readonly Input _input = new();
    readonly TutorialManager _tutorials;
    int _finished;

    sealed class Input : IInputController
    {
        public bool IsOn = true;
        public void Subscribe(IMouseInputReceiver listener) { }
        public void Activate() => IsOn = true;
        public void Deactivate() => IsOn = false;
        public void Handle() { }
    }

    public TutorialManagerTests()
    {
        ContentTexts.Start(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        _tutorials = new(null, null, new MenuSystems(), Placeholder.Of<ITracking>(), isTouchScreen: false) { OnTutorialFinished = () => _finished++ };
        _tutorials.FollowTime(new SceneObject("Time").Add<CallbackGameObject>());
    }

    public void Dispose() => _world.Dispose();

    /// <summary>A player who is quicker than the tutorial gets the board back, also when nothing comes after it.</summary>
    [Theory, InlineData(1), InlineData(2)]
    public void A_step_that_is_over_before_it_is_seen_locks_nobody_out(int steps)
    {
        Start(Steps(steps, step => (step.delay, step.completion.SelectUnit.Enable) = (20, true)));
        for (var i = 1; i <= steps; i++)
        {
            Assert.True(_tutorials.HasForceSelectUnit());
            Assert.False(_input.IsOn);
            _tutorials.CompleteStep();
            Assert.True(_input.IsOn);
            _world.Wait(0.5f);
        }
        Assert.False(_tutorials.IsTutorialActive());
        Assert.Equal(1, _finished);
    }

    [Fact]
    public void One_that_ends_starts_the_next_but_only_one_runs_at_a_time()
    {
        Tutorial first = Steps(1), second = Steps(1), third = Steps(1);
        (first.id, second.id, third.id) = ("1", "2", "3");
        foreach (var next in (ReadOnlySpan<Tutorial>)[second, third]) (next.TriggerType, next.TriggerData) = (TutorialTriggerType.FinishTutorial, "1");
        _tutorials.AddTutorials([first, second, third]);
        Start(first);
        Start(third);
        Assert.Same(first, _tutorials.Tutorial);
        _tutorials.CompleteStep();
        Assert.Same(second, _tutorials.Tutorial);
        _tutorials.CompleteStep();
        Assert.False(_tutorials.IsTutorialActive());
        Start(Steps(0));
        Assert.False(_tutorials.IsTutorialActive());
    }

    [Fact]
    public void Only_the_move_that_is_asked_for_is_allowed_unless_any_is()
    {
        var any = Completion.ForcedActionCompletion.Any;
        Start(Steps(2, step => step.completion.ForcedAction = new() { Enable = true, FromCol = 1, FromRow = 2, ToCol = 3, ToRow = 4 }));
        Assert.True(_tutorials.HasForceMove());
        Assert.False(_tutorials.IsValidAction(1, 2, 3, 5));
        Assert.True(_tutorials.IsValidAction(1, 2, 3, 4));
        _tutorials.Destroy();
        Start(Steps(1, step => step.completion.ForcedAction = new() { Enable = true, FromCol = any, FromRow = any, ToCol = any, ToRow = any }));
        Assert.True(_tutorials.IsValidAction(1, 2, 3, 5));
    }

    /// <summary>Pressing what a lesson leads to counts for it; what lies on the way there does not.</summary>
    [Theory, InlineData("UI/Portal_One", true), InlineData("UI/Tabs_Shop", false)]
    public void What_a_player_finds_alone_is_not_taught(string pressed, bool isLearned)
    {
        var content = GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!);
        LocalPlayer player = new(content, folder: null);
        TutorialManager tutorials = new(player.Progression, null, new MenuSystems(), Placeholder.Of<ITracking>(), isTouchScreen: false);
        tutorials.AddTutorials(TutorialContent.Read(content.Tutorials));
        GlobalEvents.onButtonClicked?.Invoke(new SceneObject(pressed).Add<Button>());
        Assert.Equal(isLearned, player.Progression.FeatureUnlocker.HasSeenTutorial("summon"));
    }

    /// <summary>Who comes back from a battle to a hero of his choice is not led into the portal. The lesson comes another time.</summary>
    [Fact]
    public void Lessons_wait_while_the_player_is_on_a_way_of_his_own()
    {
        NoticesPage page = new();
        var menus = page.Begin(NoticesPage.Message);
        var player = menus.Player;
        CampaignScreenPage.Win(menus, 4);
        TutorialManager tutorials = new(player, null, menus, Placeholder.Of<ITracking>(), isTouchScreen: false);
        MetaGameTutorialStarter starter = new(
            tutorials, TutorialContent.Read(GameContent.Load(System.IO.Path.GetDirectoryName(ContentFolder.Of("game"))!).Tutorials), player.campaignProgressions.GetFunnelCampaign(), menus,
            player.AchievementProgression, player.UnitProgression, player.playerProgression, new TutorialStatusTool(player.FeatureUnlocker, _ => false));
        menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, "sarmaVessant", preceedMetaPopups: false);
        starter.TryTriggerPendingTutorials(out _);
        Assert.Null(tutorials.Tutorial);
        menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        starter.TryTriggerPendingTutorials(out _);
        Assert.Equal("summon", tutorials.Tutorial?.id);
    }

    void Start(Tutorial tutorial) => _tutorials.StartTutorial(tutorial, 0, out _, _input, null);

    static Tutorial Steps(int count, Action<Tutorial.TutorialPart>? change = null)
    {
        Tutorial tutorial = new() { id = "t" };
        for (var i = 0; i < count; i++)
        {
            Tutorial.TutorialPart step = new() { name = $"{i}" };
            change?.Invoke(step);
            tutorial.modals.Add(step);
        }
        return tutorial;
    }
}
