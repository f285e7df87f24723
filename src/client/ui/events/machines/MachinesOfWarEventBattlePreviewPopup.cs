/*
 * Shows a battle of the run before it is fought, with its enemies, rewards and facts, and hands
 * the taps back to its caller through the actions of ViewData. Show keeps the data in _data and
 * fills the widgets that Build has made; the handlers read _data when they are tapped, so they
 * follow the latest Show. The states of both buttons arrive ready-made. WoundedEnemyWidget draws
 * one enemy and comes from a pool, so its Show sets whatever can differ between enemies.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<MachinesOfWarEventBattlePreviewPopup> machinesOfWarPreview => field ??= Create<MachinesOfWarEventBattlePreviewPopup>();
}

/// <summary>
/// The preview of a battle in a run with a machine of war: the remaining enemies with their health, the rewards, and the heroes that may fight. Disabled buttons tell on a tap why they are disabled.
/// </summary>
public sealed class MachinesOfWarEventBattlePreviewPopup : ABattlePreviewPopup
{
    public enum PlayButtonState { Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, DisabledNoActiveRun = 3, DisabledNotEnoughUnits = 4, DisabledLockedPath = 5 }

    /// <summary>
    /// The numbers agree with those of PlayButtonState only up to 3: 4 means too few units there
    /// but too few stars here, and a locked path is 5 there but 6 here. A cast from one to the
    /// other would give a wrong reason.
    /// </summary>
    public enum RaidButtonState
    {
        Enabled = 0, DisabledNotReached = 1, DisabledAlreadyPlayed = 2, DisabledNoActiveRun = 3, DisabledNotEnoughStars = 4, DisabledNotEnoughRaidTickets = 5, DisabledLockedPath = 6,
    }

    /// <param name="OnPlayBattleTapped">Called with the tapped object, like all other actions.</param>
    /// <param name="OnRaidBattleTapped">Called with the tapped object and the place from which the rewards fly.</param>
    /// <param name="Rewards">The rewards that can still be won.</param>
    /// <param name="PlayerPower">The power of the machine and of as many of the strongest heroes as may fight.</param>
    /// <param name="EnemyUnitsAccumulatedPower">The power of the remaining enemies.</param>
    /// <param name="TurnsNeededForLightningVictory">The number of turns for a quick victory; 0 when it brings nothing more.</param>
    public sealed record ViewData(
        Action<SceneObject> OnPlayBattleTapped, Action<SceneObject, Transform> OnRaidBattleTapped, Action? OnBackButtonTapped, Action? OnCloseButtonTapped, Action OnPreviousBattleTapped,
        Action OnNextBattleTapped, Action<SceneObject> OnEligibleUnitTapped, (List<UnitModelWithHealth> Lineup, UnitModelWithHealth? MachineOfWar) Enemies, List<PossibleReward> Rewards, int TierIndex,
        string BattleId, Rarity Rarity, int Stars, int MaxAmountOfUnitsToBring, int PlayerPower, int EnemyUnitsAccumulatedPower, int DifficultyIndex, int TurnsNeededForLightningVictory,
        bool HasPreviouslyAchievedLightningVictory, int TicketsCostToRaid, bool HasPreviousBattle, bool HasNextBattle, int EligibleUnitAmount, bool IsOnlineOnly, PlayButtonState PlayButtonState,
        RaidButtonState RaidButtonState);

    private ViewData _data = null!;
    private Localize _title = null!;
    private WidgetList<WoundedEnemyWidget> _enemies = null!;
    private Fact _lightning = null!, _places = null!, _heroes = null!;
    private CostButton _raid = null!, _battle = null!;

    public void Show(ViewData data)
    {
        _data = data;
        // Base rewards get a copy marked with LootOfAnyOutcome, the others pass unchanged.
        // ConvertAll makes a new list, so the caller's data stays as it was.
        var rewards = data.Rewards.ConvertAll(it => it.Source == LootSource.Base ? it with { AdditionalLootSourceData = new LootOfAnyOutcome() } : it);
        ShowBattle(
            data.Stars, data.HasPreviousBattle, data.HasNextBattle, data.PlayerPower, data.EnemyUnitsAccumulatedPower, data.DifficultyIndex, rewards, GameMode.MachinesOfWarEvent,
            data.IsOnlineOnly, mayRaid: data.RaidButtonState == RaidButtonState.Enabled);
        KalnLocalization.MachinesOfWar.BattleTitle(_title, data.Rarity, data.TierIndex, data.BattleId);
        // Dead enemies stay in the row as well, and the machine comes last. TrueForAll is also
        // true for an empty lineup, so a machine without companions is drawn as fallen.
        foreach (var enemy in data.Enemies.Lineup) _enemies.Add().Show(enemy);
        // The enemies' machine counts as defeated when all other enemies are.
        if (data.Enemies.MachineOfWar is { } machine) _enemies.Add().Show(machine, isMachineOfWar: true, data.Enemies.Lineup.TrueForAll(enemy => enemy.IsDead()));
        _lightning.SceneObject.SetActive(data.TurnsNeededForLightningVictory > 0);
        _lightning.Say(data.HasPreviouslyAchievedLightningVictory, () => KalnLocalization.Ui.BattlePreviewPopup_LightningVictory(data.TurnsNeededForLightningVictory));
        _places.Say(false, "UI/BattlePreviewPopup_Heroes_Fact", ("AMOUNT", data.MaxAmountOfUnitsToBring));
        _heroes.Say(false, "UI/MoW_Event_HeroesAlive", ("AMOUNT", data.EligibleUnitAmount));
        // The state changes only the look; the button stays in place so that a tap can still tell
        // the reason.
        _raid.Look(data.RaidButtonState == RaidButtonState.Enabled ? "button.info" : "button.off");
        // The cost gets a function instead of a result, so the tickets are counted when the button
        // asks for them.
        _raid.Show(Cost.Of(ResourceType.raidTicket, data.TicketsCostToRaid, () => Menus.Player.resourceProgression.HasResourceAmount(ResourceType.raidTicket, data.TicketsCostToRaid)));
        _battle.Look(data.PlayButtonState == PlayButtonState.Enabled ? "button.primary" : "button.off");
        _battle.Show();
        // A Show while the popup is open replaces its contents without playing the entrance again.
        if (IsHidden()) AnimateShow();
    }

    /// <summary>
    /// Hides the popup without the base class's handling of a close, and calls another action than
    /// the close button does. Without an action it only hides.
    /// </summary>
    public override void HandleOnBackButtonPressed()
    {
        AnimateHide();
        _data.OnBackButtonTapped?.Invoke();
    }

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        _data.OnCloseButtonTapped?.Invoke();
    }

    /// <summary>These battles cost no energy, only what the event itself gives.</summary>
    protected override ResourceBarContentType[] Takes => [ResourceBarContentType.RaidTicket];

    /// <summary>
    /// Only the sign counts: -1 leads to the previous battle, while 0 and above lead to the next.
    /// </summary>
    protected override void Turn(int by) => (by < 0 ? _data.OnPreviousBattleTapped : _data.OnNextBattleTapped)();

    protected override void Build()
    {
        BuildHead();
        _title = Name.SceneObject.Add<Localize>();
        _enemies = BuildLists<WoundedEnemyWidget>(WoundedEnemyWidget.HeightOf(FaceSize));
        var facts = Row(Body, 14);
        _lightning = Fact.Create("energy", "gold", facts, it => Explain(
            it, (title, text) => KalnLocalization.Tooltips.LightningVictory(title, text, _data.TurnsNeededForLightningVictory)));
        _places = Fact.Create("flag", "text", facts);
        _places.Explain(KalnLocalization.Tooltips.BattlePreviewPopup_DeployableHeroes, ArrowPosition.Up);
        _heroes = Fact.Create("people", "green+20", facts, it => _data.OnEligibleUnitTapped(it));
        BuildLiveEvents();
        var buttons = Row(Body, 16);
        // The rewards fly from the first entry in the reward row; an empty row has no child to ask
        // for, so they start at the button instead. This is looked up at the tap, when the row
        // belongs to the battle shown.
        _raid = RaidButton("UI/BattlePreviewPopup_Raid", buttons, it => _data.OnRaidBattleTapped(it, Rewards.Transform.ChildCount > 0 ? Rewards.Transform.Child(0) : it.Transform), 330).NameAtRest("UI/BattlePreviewPopup_Raid", "UI/BattlePreviewPopup_RaidHint")
            .TellWhyNot(() => ShowMachinesOfWarEventBattlePreviewPopupCommand.WhyNoRaid(_data.RaidButtonState));
        _battle = OnlineButton("UI/BattlePreviewPopup_Battle", "button.primary", buttons, it => _data.OnPlayBattleTapped(it)).Grow().Breathe(0.012f)
            .TellWhyNot(() => ShowMachinesOfWarEventBattlePreviewPopupCommand.WhyNoBattle(_data.PlayButtonState));
        _battle.SceneObject.Add<ChosenFirst>();
    }
}

/// <summary>An enemy with the health that earlier battles have left.</summary>
public sealed class WoundedEnemyWidget : PoolableWidget
{
    private const float BarHeight = 46, HeartSize = 28;

    private Image _face = null!, _frame = null!, _crown = null!, _fallen = null!;
    private TextLabel _level = null!;
    private RectProgressBar _health = null!;
    private IUnitModel _unit = null!;

    /// <summary>
    /// The face is a square as wide as the widget; below it come a gap of 6 and the bar of 46. A
    /// width of 150 gives 202, and Build keeps the same 52 free under the face, so both places must
    /// change together.
    /// </summary>
    public static float HeightOf(float width) => width + BarHeight + 6;

    /// <param name="isMachineOfWar">Whether the enemy is a machine of war, which has no health.</param>
    public void Show(UnitModelWithHealth enemy, bool isMachineOfWar = false, bool isFallen = false)
    {
        _unit = enemy.UnitModel;
        // A machine has no health to judge by, so only the caller's isFallen counts for it; other
        // enemies are fallen by their own health too.
        isFallen |= !isMachineOfWar && enemy.IsDead();
        var isBoss = _unit.GetProperties().Traits?.Contains(UnitTrait.Boss) == true;
        _face.Sprite = RewardWidget.PictureOf(_unit.Id);
        _face.Color = isFallen ? new(0.4f, 0.43f, 0.55f) : Color.White;
        _frame.Style(isBoss ? "frame.highlight" : "frame.enemy");
        _crown.SceneObject.SetActive(isBoss);
        _fallen.SceneObject.SetActive(isFallen);
        _level.Text = $"{_unit.GetLevel()}";
        _health.SceneObject.SetActive(!isMachineOfWar && !isFallen);
        // The bar is filled even where it has just been hidden, and a maximum of at least 1 keeps
        // its range from being zero.
        _health.Init(Math.Max(1, enemy.MaxHealth));
        _health.ImmediatelySetValue(enemy.RemainingHealth);
        // A wounded enemy shows both numbers, an unhurt one only its maximum: 600 of 1000 names
        // 600 and 1000, 1000 of 1000 names just 1000.
        _health.Text.Text = enemy.RemainingHealth < enemy.MaxHealth ? $"{Numbers.Write(enemy.RemainingHealth)}/{Numbers.Write(enemy.MaxHealth)}" : Numbers.Write(enemy.MaxHealth);
    }

    protected override void Build()
    {
        _face = Shape.New<Image>("Face", "", this).Stretch(0, BarHeight + 6, 0, 0);
        _frame = Shape.New<Image>("Frame", "frame.enemy", _face).Stretch(-4, -4, -4, -4);
        _crown = Sign("crown", "gold", _face, Align.UpperLeft, -8, 12, 52);
        _fallen = Sign("bone", "enemy+35", _face, Align.MiddleCenter, 0, 0, 84);
        _level = Text("", "number.center", Panel("plate", _face, Align.UpperRight, 8, 8, 56, 50), Align.MiddleCenter, 0, 0, 52, 38, Align.MiddleCenter);
        _health = RectProgressBar.Create(this, Align.LowerCenter, 0, 0, RectTransform.SizeDelta.X, BarHeight, "bar.fill.enemy");
        _health.Text.Stretch(HeartSize, 0, 0, 0);
        Sign("heart", "white", _health, Align.MiddleLeft, 6, 0, HeartSize);
        // The unit is read at the tap, so a widget reused from the pool explains the enemy it
        // shows now.
        this.Tell(() => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(SceneObject, _unit, null));
    }
}
