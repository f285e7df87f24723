using Engine;
using KalnBattle;
using KalnClient;
using KalnCore;
using KalnMeta;

namespace Kaln.Tests;

/// <summary>A live event that a player with a strong army plays by taps, from its button on the battle tab on.</summary>
internal sealed class EventGame : IDisposable
{
    private const int Battles = 45, LongestBattle = 40_000;

    private readonly World _world;

    public EventGame(GameContent content, string name, string button)
    {
        _world = GameWorld.Open();
        LocalPlayer player = new(content, folder: null);
        MadeUpPlayer.WinBattles(player, Battles);
        // The calendar may have one of the same kind.
        player.Services.localBackend!.LeaveCalendar();
        MadeUpPlayer.BeginLiveEvent(player, name, 0.1);
        (Player, Progression) = (player, player.Progression);
        Errors = GameWorld.ListErrors(_world);
        KalnApplication.Open(content, player);
        Tap("UI/Tabs_Battle");
        Globals.Get().menuSystems.navigation.ToGameModes();
        Tap(button);
    }

    public LocalPlayer Player { get; }
    public UserProgression Progression { get; }
    public List<string> Errors { get; }
    public int Fought { get; private set; }

    /// <summary>Machines of war on both sides, in the last battle but the first.</summary>
    public int Machines { get; private set; }

    /// <summary>The heroes on the last result.</summary>
    public List<IUnitModel> Shown { get; private set; } = [];

    public void Dispose()
    {
        TimeManager.SetTimeTravel(0, null);
        _world.Dispose();
    }

    public bool Has(string button) => NewPlayerTests.Find(button) != null;
    public void Tap(string name) => NewPlayerTests.Tap(_world, name);
    public void Await(string name) => Assert.NotNull(NewPlayerTests.Await(_world, name));

    public void Pass(int frames)
    {
        Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(1 / 15f));
        for (int i = 0; i < frames; i++) _world.Step(1 / 15f);
    }

    public void Close() => _world.Quit();
    public void WaitADay() => Player.Travel(TimeSpan.FromDays(1));

    /// <summary>From the preview of a battle back to the page of the event. The computer fights the first battle; the others end at once.</summary>
    /// <param name="lent">Takes part instead of another hero.</param>
    /// <param name="start">Another button where a machine of war can come along.</param>
    /// <param name="ends">See <see cref="SeeRewards"/>.</param>
    public void Fight(string? lent = null, string start = "StartBattle", params string[] ends)
    {
        Tap("UI/BattlePreviewPopup_Battle");
        if (lent != null) Deploy(lent);
        Tap(start);
        if (Fought++ == 0)
        {
            Globals.Get().settings.SetGameSpeed(BattleSpeed.Fastest);
            NewPlayerTests.LetComputerPlay(_world);
        }
        else
        {
            End(BattleEndReason.PlayerWon, views => Machines = views.GetAllMachineViews().Count);
        }
        for (int i = 0; i < LongestBattle && SceneObject.FindAll<EndScreen>().Length == 0; i++)
        {
            AutoBotUtils.TakeFirstOffer();
            _world.Step(1 / 15f);
        }
        Await("Continue");
        Shown = [.. SceneObject.FindAll<BattleEndUnitPortrait>().SelectMany(it => it.GetInChildren<HeroWidget>()).Select(it => it.UnitModel!)];
        Tap("Continue");
        SeeRewards(ends);
    }

    /// <summary>The battle that has begun is over at once.</summary>
    /// <param name="look">At who has come.</param>
    public void End(BattleEndReason reason, Action<IKalnGameViews>? look = null)
    {
        Assert.NotNull(NewPlayerTests.Await(_world, "Pause"));
        KalnGameViews views = SceneObject.FindAll<KalnMainView>()[0].GameViews;
        look?.Invoke(views);
        views.CheatFinishBattleAction!(reason);
    }

    private void Deploy(string unitId)
    {
        Assert.NotNull(NewPlayerTests.Await(_world, "StartBattle"));
        Deploy(_world, unitId, SceneObject.FindAll<KalnMainView>()[0].GameViews.GetPlaceholderUnitViews().First().CoordinatePosition);
    }

    /// <summary>From the list to a place on the board, as fingers do it.</summary>
    public static void Deploy(World world, string unitId, AxialCoordinate at)
    {
        HeroWidget card = SceneObject.FindAll<HeroWidget>().First(it => it.UnitModel?.UnitId.ToConfigId() == unitId);
        UnitDeploymentHud hud = SceneObject.FindAll<UnitDeploymentHud>().Single();
        hud.HandleOnUnitTapped(card, card.UnitModel!);
        Assert.Equal(unitId, hud.UnitInHand);
        IKalnGameViews views = SceneObject.FindAll<KalnMainView>()[0].GameViews;
        var place = SceneObject.FindAll<Camera>().First(it => it.SceneObject.Tag == "MainCamera").WorldToScreen(views.GetAllTiles().First(it => it.LogicalPosition == at).Position);
        foreach (TouchPhase phase in new[] { TouchPhase.Began, TouchPhase.Ended })
        {
            Devices.Simulate(new Finger(0, new(place.X, place.Y), phase));
            for (int i = 0; i < 3; i++) world.Step(1 / 30f);
        }
        Assert.Contains(unitId, views.GetPlaceholderUnitViews().Select(it => it.UnitId));
    }

    /// <summary>Chests open and heroes join by a tap in the middle; then the page is there again.</summary>
    /// <param name="ends">Buttons of which one can be tapped then; otherwise that of the battle tab.</param>
    public void SeeRewards(params string[] ends)
    {
        for (int calm = 0, patience = 0; calm < 80 && patience < 3000; calm++, patience++)
        {
            Beside.Wait(() => !Loader.IsLoading(), () => _world.Step(1 / 15f));
            _world.Step(1 / 15f);
            if ((ends.Length > 0 ? ends : ["UI/Tabs_Battle"]).Any(Has)) continue;
            calm = 0;
            Button? next = SceneObject.FindAll<Button>()
                .FirstOrDefault(it => it.SceneObject.Name is "UI/RewardPopup_Continue" or "UI/MoW_Event_StartConfirmationPopup_Button_Confirm"
                    && NewPlayerTests.Find(it.SceneObject.Name) == it);
            EventRouter.TapAt(next?.RectTransform.OnScreen().Center ?? Display.Size / 2);
        }
    }
}
