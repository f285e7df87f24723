using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Endless battles of the computer: a developer chooses among all who can fight, and they meet on the boards of the campaigns and of the arena.</summary>
public sealed class SandboxAutomatedScreen : Behaviour
{
    private SandboxScreen _sandbox = null!;

    public AutoBattlesContainer AutoBattlesContainer { get; private set; } = null!;

    /// <summary>Those who help a guild's boss are left to his battles.</summary>
    public List<IUnitModel> WhitelistedUnits => _sandbox.LoadHeroesAndEnemies();

    /// <summary>A board counts once for each set of places where units start on it.</summary>
    public List<SandboxBattleOption> AvailableBattles => [.. _sandbox.AvailableBoards[GameMode.Campaign].Union(_sandbox.AvailableBoards[GameMode.PvP])];

    public void Init(UserProgression userProgression, MenuSystems menus, Action<IEndlessBattleConfig> startBattles)
    {
        _sandbox.Init(userProgression, _ => { }, () => { });
        _sandbox.OfferStrongestEnemies();
        AutoBattlesContainer.Init(startBattles, menus.WidgetPool, menus.viewCommandExecutor, userProgression.TreasureBeachProgression, userProgression.WavesProgression);
    }

    public void Show() => AutoBattlesContainer.Show(WhitelistedUnits, AvailableBattles);
    public void Hide() => AutoBattlesContainer.Hide();

    protected override void OnCreated()
    {
        AutoBattlesContainer = Shape.New<RectTransform>("AutoBattles", "", this).Stretch().SceneObject.Add<AutoBattlesContainer>();
        // Only answers what can be chosen.
        SceneObject sandbox = new("Sandbox");
        sandbox.SetActive(false);
        _sandbox = sandbox.Add<SandboxScreen>();
    }
}
