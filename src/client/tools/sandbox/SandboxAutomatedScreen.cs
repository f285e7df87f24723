using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Starts endless battles between computers. A developer chooses the units, which meet on the boards of the campaigns and of the arena.</summary>
public sealed class SandboxAutomatedScreen : Behaviour
{
    private SandboxScreen _sandbox = null!;

    public AutoBattlesContainer AutoBattlesContainer { get; private set; } = null!;

    /// <summary>The units to choose from. The bosses of guilds are left out.</summary>
    public List<IUnitModel> WhitelistedUnits => _sandbox.LoadHeroesAndEnemies();

    /// <summary>The boards to choose from, one entry for each set of starting places.</summary>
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
        // This screen is never shown; it only provides the units and boards.
        SceneObject sandbox = new("Sandbox");
        sandbox.SetActive(false);
        _sandbox = sandbox.Add<SandboxScreen>();
    }
}
