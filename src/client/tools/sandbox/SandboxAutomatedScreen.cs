#nullable disable annotations // set by Init
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>Endless battles of the computer on the boards of the campaigns.</summary>
public sealed class SandboxAutomatedScreen : MainNavigationMenu, IBackButtonControlled
{
    private readonly List<string> _blacklistedUnitIds = ["*LootObj*", "powup*"];
    private List<SandboxBattleOption> __availableBattles;
    private UserProgression _userProgression;
    private Action _onBackButtonPressed;

    public AutoBattlesContainer AutoBattlesContainer { get; private set; }
    public bool IsPopup => false;
    public bool ShouldBeAlwaysOnTop => false;

    /// <summary>Each time new ones: all heroes and machines, then enemies who are not the same under another name.</summary>
    public List<IUnitModel> WhitelistedUnits
    {
        get
        {
            var units = _userProgression.UnitProgression;
            List<IUnitModel> result = [];
            using (var all = units.GetAllUnitsAndMachines())
            {
                foreach (var unit in all)
                    if (!IsBlacklisted(unit.Id, _blacklistedUnitIds)) result.Add(new HotseatUnitModel(unit.Id, units, UnitRarity.Rare));
            }
            SandboxScreen.AddOthers(result, units.GetAllNpcsAtMaxLevel().Where(npc => !IsBlacklisted(npc.Id, _blacklistedUnitIds)));
            return result;
        }
    }

    public List<SandboxBattleOption> AvailableBattles
    {
        get
        {
            LoadBoards();
            return __availableBattles;
        }
    }

    public void Init(
        UserProgression userProgression, Action<IEndlessBattleConfig> startBattles, IViewCommandExecutor viewCommandExecutor, Action onBackButtonPressed)
    {
        (_userProgression, _onBackButtonPressed) = (userProgression, onBackButtonPressed);
        AutoBattlesContainer.Init(
            startBattles, WidgetPool, viewCommandExecutor, userProgression.TreasureBeachProgression, userProgression.WavesProgression);
    }

    public override void Show()
    {
        base.Show();
        BackButtonManager?.Register(this);
        AutoBattlesContainer.Show(WhitelistedUnits, AvailableBattles);
    }

    public static bool IsBlacklisted(string unitId, List<string> blacklistedUnitIds) => SandboxScreen.IsBlacklisted(unitId, blacklistedUnitIds, blackListPowerUps: false);
    public void HandleOnBackButtonPressed() => _onBackButtonPressed?.Invoke();
    public bool WouldUnregisterFromManagerIfBackButtonWerePressed() => true;

    protected override void HideInternal()
    {
        BackButtonManager?.Unregister(this);
        base.HideInternal();
    }

    protected override void OnCreated()
    {
        BuildCanvas();
        AutoBattlesContainer = Shape.New<RectTransform>("AutoBattles", "", this).Stretch().SceneObject.Add<AutoBattlesContainer>();
    }

    private void LoadBoards() => __availableBattles ??=
    [
        .. Globals.Get().gameConfigData.gameConfigDto!.battles.campaigns.GetAllBattles().Where(battle => SandboxScreen.IsAvailable(battle.boardId))
            .Select(battle => new SandboxBattleOption(battle.boardId, battle.spawnPointsSet)).Distinct(),
    ];
}
