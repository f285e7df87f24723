using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<ApplyUpgradePopup> applyUpgrade => field ??= Create<ApplyUpgradePopup>();
}

public enum ApplyUpgradeErrorType { None = 0, MissingXpLevel = 1, NoUpgrade = 2 }

/// <summary>Shows an upgrade for a slot of a hero: the player can apply it, or sees what is missing and where to find it.</summary>
public sealed class ApplyUpgradePopup : PanelPopup
{
    private IUpgradeModel? _upgradeModel;

    /// <summary>The hero who needs the upgrade; null if it is sought for itself.</summary>
    private IUnitModel? _unitModel;
    private Action? _onApply, _onCheatApply, _onClose, _onRefresh;

    /// <summary>Closes the popup below when the player leaves for another page.</summary>
    private Action? _onHide;
    private ApplyUpgradeErrorType _invalidUpgradeErrorType;
    private Level _requiredXpLevel;
    private int _upgradeIndex;

    private TextLabel _headline = null!, _name = null!, _rarity = null!, _amount = null!, _reason = null!;
    private UpgradeHead _head = null!;
    private UpgradeSources _sources = null!;
    private AskGuildRow _guild = null!;
    private SceneObject _ways = null!, _cheatApply = null!;
    private UpgradeUsers _users = null!;
    private CostButton _apply = null!, _cannotApply = null!;

    private UserProgression Player => Menus.Player;

    /// <param name="onCheatApply">For developers: called when the upgrade was applied without any condition or price.</param>
    /// <param name="onSelectUnit">Called with another hero who can use the upgrade, when that hero is tapped.</param>
    public void ShowApplicable(
        IUnitModel unitModel, int upgradeIndex, IUpgradeModel upgradeModel, Action onApply, Action onCheatApply, Action<IUnitModel> onSelectUnit, Action onClose, Action onRefresh)
    {
        Begin(unitModel, upgradeIndex, upgradeModel, onCheatApply, onClose, onRefresh, ApplyUpgradeErrorType.None);
        _onApply = onApply;
        ShowApplyUpgradeButton(isUsable: true);
        // When another hero needs the upgrade more, enter only selects the button at first: players who apply one upgrade after the other by key would not notice.
        _apply.NeedsTap |= new UpgradeClaims(Player).IsKeptForOthers(unitModel.Id, upgradeModel.Id);
        _users.Show(Player, upgradeModel, unitModel, onSelectUnit);
        Open();
    }

    public void ShowMissingXpLevel(IUnitModel unitModel, int upgradeIndex, Action onCheatApply, IUpgradeModel upgradeModel, Level xpLevel, Action onClose, Action onRefresh)
    {
        Begin(unitModel, upgradeIndex, upgradeModel, onCheatApply, onClose, onRefresh, ApplyUpgradeErrorType.MissingXpLevel);
        _requiredXpLevel = xpLevel;
        Explain(text => KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingXp(text, xpLevel));
        ShowApplyUpgradeButton(isUsable: false);
        if (upgradeModel.GetAmount() == 0) ShowWaysToIt(null);
        Open();
    }

    public void ShowNoUpgrade(IUnitModel unitModel, int upgradeIndex, Action onCheatApply, IUpgradeModel upgradeModel, Action onClose, Action onRefresh)
    {
        Begin(unitModel, upgradeIndex, upgradeModel, onCheatApply, onClose, onRefresh, ApplyUpgradeErrorType.NoUpgrade);
        Explain(KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingUpgrade);
        ShowApplyUpgradeButton(isUsable: false);
        ShowWaysToIt(null);
        Open();
    }

    /// <summary>Shows a missing part of another upgrade.</summary>
    /// <param name="onHide">Called when the player leaves for another page, or has asked the guild for the part.</param>
    /// <param name="onBackButtonClosed">Called when the player closes the popup.</param>
    public void ShowIngredientVariant(
        IUnitModel? unitModel, IUpgradeModel upgradeIngredient, CraftableUpgradeIngredientPath path, Action<IUnitModel> onSelectUnit, Action? onHide, Action? onBackButtonClosed)
    {
        Begin(null, 0, upgradeIngredient, null, onBackButtonClosed, Again, ApplyUpgradeErrorType.None);
        (_unitModel, _onHide) = (unitModel, onHide);
        var (owned, needed) = (upgradeIngredient.GetAmount(), path.TargetUpgradeIngredient.Amount);
        Explain(text => KalnLocalization.Ui.ApplyUnitUpgradePopup_UpgradeIngredients(text, owned, needed));
        ShowWaysToIt(path);
        _users.Show(Player, upgradeIngredient, null, onSelectUnit);
        Open();

        void Again()
        {
            var reopen = Reopen;
            ShowIngredientVariant(unitModel, upgradeIngredient, path, onSelectUnit, onHide, onBackButtonClosed);
            Reopen = reopen;
        }
    }

    public void ShowWhereToFind(IUpgradeModel upgradeModel, Action? onClose)
    {
        Begin(null, 0, upgradeModel, null, onClose, () => ShowWhereToFind(upgradeModel, onClose), ApplyUpgradeErrorType.None);
        ShowFindLocationPanel(null);
        Open();
    }

    /// <summary>For automatic players that test the game: opens the first battle that can be fought now and gives the upgrade.</summary>
    public bool Debug_OpenRaidableLocation() => _ways.ActiveSelf && _sources.Debug_PressFirstRaidableLocation();

    /// <returns>Whether the upgrade could be applied.</returns>
    public bool Debug_ApplyIfPossible()
    {
        if (!_apply.SceneObject.ActiveSelf) return false;
        OnApplyTapped();
        return true;
    }

    /// <summary>Fills the popup anew, as the player may have won some of the upgrades. The list keeps its position.</summary>
    public void Refresh()
    {
        if (IsHidden()) return;
        var (upgrade, scrolled) = (_upgradeModel?.Id, _sources.Scrolled);
        _onRefresh?.Invoke();
        if (_upgradeModel?.Id == upgrade) _sources.Scrolled = scrolled;
    }

    public void OnApplyTapped()
    {
        if (_onApply != null) _onApply();
        else if (_invalidUpgradeErrorType == ApplyUpgradeErrorType.NoUpgrade) FlyoutManager.ShowGenericMessage(KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingUpgrade, _cannotApply.SceneObject);
        else if (_invalidUpgradeErrorType == ApplyUpgradeErrorType.MissingXpLevel)
            FlyoutManager.ShowGenericMessage(text => KalnLocalization.Ui.ApplyUnitUpgradePopup_MissingXp(text, _requiredXpLevel), _cannotApply.SceneObject);
    }

    /// <summary>For developers: applies the upgrade without any condition or price.</summary>
    public void OnCheatApply()
    {
        if (_onCheatApply is not { } then || _unitModel == null) return;
        Player.UnitProgression.Cheat_ApplyUpgrade(_unitModel.Id, _upgradeIndex);
        then();
    }

    /// <summary>The guild's chat is open by now.</summary>
    private void HandleOnAsked()
    {
        if (IsHidden()) return;
        var onHide = _onHide;
        HandleOnCloseTapped();
        onHide?.Invoke();
    }

    private void HidePopup()
    {
        ImmediatelyHide();
        _onHide?.Invoke();
    }

    public override HasImplementedUnloadBehavior HasImplementedUnloadBehavior() => KalnClient.HasImplementedUnloadBehavior.No;

    public override void HandleOnCloseTapped()
    {
        base.HandleOnCloseTapped();
        var onClose = _onClose;
        (_upgradeModel, _onClose) = (null, null);
        onClose?.Invoke();
    }

    protected override bool StandsBelow => true;

    protected override void Build()
    {
        _headline = Text("", "caption.center", Body);
        _name = Text("", "title.center", Body);
        var about = Row(Body, 24);
        about.ChildAlignment = Align.MiddleCenter;
        _rarity = Text("", "body", about);
        _amount = Text("", "body", about).In("gold").Explain(Player, () => _upgradeModel == null ? null : Reward.ForUpgrade(_upgradeModel.Id, 1));
        var columns = UpgradeSources.Columns(Body);
        var whole = Stack(columns, 24);
        _head = UpgradeHead.Create(whole);
        _reason = Text("", "body.center", whole).In("enemy+35");
        var ways = Stack(columns, 12);
        _ways = ways.SceneObject;
        _sources = UpgradeSources.Create(ways, this, Menus);
        _guild = AskGuildRow.Create(ways, Menus);
        _users = UpgradeUsers.Create(Body, this);
        _apply = CostButton.Create("UI/ApplyUnitUpgradePopup_Apply", "button.primary", Body, OnceRead(OnApplyTapped));
        _apply.Breathe(0.012f);
        _cannotApply = CostButton.Create("UI/ApplyUnitUpgradePopup_Apply", "button.off", Body, OnApplyTapped);
        _cheatApply = Act("Cheat apply", "button", Body, OnCheatApply).SceneObject;
    }

    private void Begin(
        IUnitModel? unitModel, int upgradeIndex, IUpgradeModel upgradeModel, Action? onCheatApply, Action? onClose, Action onRefresh, ApplyUpgradeErrorType errorType)
    {
        FpsTracker.GetSingleton().BeginContext("ApplUpgr");
        ReturnAllTrackedInstancesToPool();
        if (!IsHidden() && upgradeIndex != _upgradeIndex) TurnTo(isForward: true);
        (_upgradeIndex, Reopen) = (upgradeIndex, onRefresh);
        (_unitModel, _upgradeModel, _onCheatApply, _onClose, _onRefresh, _onApply, _onHide) = (unitModel, upgradeModel, onCheatApply, onClose, onRefresh, null, null);
        (_invalidUpgradeErrorType, _requiredXpLevel) = (errorType, default);
        _name.Say(KalnLocalization.Upgrades.UpgradeNameTerm(upgradeModel.Id));
        _headline.SceneObject.SetActive(unitModel != null);
        if (unitModel != null) _headline.Say(KalnLocalization.Ui.ApplyUnitUpgradePopup_Title, unitModel.GetRank());
        // With a hero the heading above shows the rarity.
        _rarity.SceneObject.SetActive(unitModel == null);
        _rarity.Say(KalnLocalization.Upgrades.ColouredRarityNameWithUpgrade, upgradeModel.GetRarity());
        _head.Show(Menus.Player, upgradeModel, unitModel, upgradeIndex);
        // For a part the heading above shows the amount.
        _amount.SceneObject.SetActive(unitModel != null);
        _amount.Say(KalnLocalization.Ui.ApplyUnitUpgradePopup_UpgradeAmount, upgradeModel.GetAmount());
        _reason.SceneObject.SetActive(false);
        ShowMainPanel();
        _guild.SceneObject.SetActive(false);
        _cheatApply.SetActive(onCheatApply != null && Menus.Settings.IsCheatModeEnabled());
        _users.Hide();
        _apply.SceneObject.SetActive(false);
        _cannotApply.SceneObject.SetActive(false);
    }

    /// <summary>Opens the popup with an animation, unless it is open already.</summary>
    private void Open()
    {
        if (IsHidden()) AnimateShow();
    }

    private void Explain(Action<Localize> say)
    {
        _reason.SceneObject.SetActive(true);
        _reason.Say(say);
    }

    private void ShowWaysToIt(CraftableUpgradeIngredientPath? path)
    {
        ShowFindLocationPanel(path);
        _guild.SceneObject.SetActive(true);
        _guild.Show(_upgradeModel!, _invalidUpgradeErrorType == ApplyUpgradeErrorType.MissingXpLevel ? _requiredXpLevel : null, HandleOnAsked);
    }

    /// <summary>Shows the upgrade without the places that give it.</summary>
    private void ShowMainPanel()
    {
        _ways.SetActive(false);
        Fit();
    }

    /// <summary>Shows the places that give the upgrade beside it.</summary>
    private void ShowFindLocationPanel(CraftableUpgradeIngredientPath? path)
    {
        _ways.SetActive(true);
        Fit();
        _sources.Show(_unitModel, _upgradeModel!, missing: 0, path, HidePopup);
    }

    protected override void Fit() => UpgradeSources.Fit(Body, _ways.ActiveSelf);

    private void ShowApplyUpgradeButton(bool isUsable)
    {
        var gold = _upgradeModel!.GetGoldNeeded();
        _apply.SceneObject.SetActive(isUsable);
        _cannotApply.SceneObject.SetActive(!isUsable);
        (isUsable ? _apply : _cannotApply).Show(Cost.Of(ResourceType.gold, gold, () => Player.resourceProgression.HasResourceAmount(ResourceType.gold, gold)));
    }
}
