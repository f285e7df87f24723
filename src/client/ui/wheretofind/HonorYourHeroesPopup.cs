/*
 * Lets the player pick one hero from a lineup and claims the rewards for that choice. The command
 * checks that the feature is unlocked and that rewards are unclaimed, then opens the popup, which
 * previews the rewards of the tapped hero and passes the accepted one back through a callback. The
 * popup sends nothing to the server itself. The command makes the claim behind a loading popup,
 * and its Finish step handles the answer or the timeout, whichever comes first.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The menu is created on first access and then kept, so Show has to clear what an earlier
    /// opening left behind.
    /// </summary>
    public IMenu<HonorYourHeroesPopup> honorYourHeroes => field ??= Create<HonorYourHeroesPopup>(it => it.Init(Player.WavesProgression));
}

/// <summary>Lets the player honour one of the heroes who have won a battle against waves. The rewards depend on the chosen hero.</summary>
public sealed class HonorYourHeroesPopup : PanelPopup
{
    public delegate void HandleAcceptRewardsForHero(IUnitModel hero);

    private const string ChooseFirst = "UI/HonorYourHeroes_SelectUnitFirst_Flyout";
    private const float CardWidth = 158, CardHeight = CardWidth * WrappedHeroWidget.Shape, RewardWidth = 152, RewardHeight = 158, InfoHeight = 84;

    private IWavesProgression _wavesProgression = null!;
    private HandleAcceptRewardsForHero? _onAccept;
    private List<IUnitModel> _lineup = [];
    private WrappedHeroWidget? _selected;
    /// <summary>
    /// Null until a card is tapped. It is set and cleared together with _selected, and the confirm
    /// button relies on it to know whether a choice was made.
    /// </summary>
    private IUnitModel? _hero;
    private int _trackIndex;

    /// <summary>
    /// The reward tiles have an owner of their own, so that they can be replaced at each tap while
    /// the hero cards stay.
    /// </summary>
    private WidgetPoolTrackingInstance _rewardsOwner = null!;
    private WidgetList<WrappedHeroWidget> _heroes = null!;
    private RectTransform _rewards = null!;
    private TextLabel _info = null!;
    private Button _accept = null!;

    protected override string Title => "UI/HonorYourHeroes_InfoTooltip_Title";

    public void Init(IWavesProgression wavesProgression) => _wavesProgression = wavesProgression;

    public void Show(int trackIndex, List<IUnitModel> lineup, HandleAcceptRewardsForHero? onAccept)
    {
        Clear();
        (_trackIndex, _lineup, _onAccept) = (trackIndex, lineup, onAccept);
        foreach (var hero in lineup)
        {
            var card = _heroes.Add();
            // Each card passes itself to the handler, which needs it to move the highlight.
            card.Load(new() { unitModel = hero, onHeroTapped = (_, unit) => HandleOnHeroTapped(card, unit) });
        }
        _info.Say(KalnLocalization.Ui.HonorYourHeroes_SelectUnitInfo);
        // An earlier choice may have left the button in its active style, while no hero is chosen
        // now.
        _accept.Style("button.off").Main();
        AnimateShow();
    }

    /// <summary>The popup stays open until the command that opened it has the rewards.</summary>
    public void HandleOnConfirmButtonTapped()
    {
        // The button can be tapped even while it looks switched off, and then explains that a hero
        // must be chosen first.
        if (_hero == null) FlyoutManager.ShowGenericMessage(ChooseFirst, _accept.SceneObject);
        else _onAccept?.Invoke(_hero);
    }

    /// <summary>For automatic players that test the game.</summary>
    public void Debug_ConfirmWithFirstHero() => _onAccept?.Invoke(_lineup[0]);

    protected override void Build()
    {
        _rewardsOwner = new("HonorYourHeroes rewards");
        // The text and the rewards have a fixed height, so that choosing a hero moves nothing under the pointer.
        _info = Text("", "body.center", Body).Size(0, InfoHeight);
        (_info.MinSize, _info.MaxSize) = (24, _info.FontSize);
        _info.Tell(() => TooltipManager.ShowTitleDescription(_info.SceneObject, ArrowPosition.Up, KalnLocalization.Tooltips.HonorYourHeroes_Info));
        var heroes = Grid(Body, CardWidth, 12);
        heroes.ChildAlignment = Align.UpperCenter;
        _heroes = new(this, heroes, CardWidth, CardHeight);
        var rewards = Grid(Body, RewardWidth, 12).Size(0, RewardHeight);
        (rewards.ChildAlignment, _rewards) = (Align.UpperCenter, rewards.RectTransform);
        _accept = Act("UI/HonorYourHeroes_Accept", "button.off", Body, HandleOnConfirmButtonTapped, "crown").Main().TellWhyNot(() => _hero == null ? ChooseFirst : null);
    }

    protected override void OnFinishedHiding()
    {
        base.OnFinishedHiding();
        // Clearing waits until the hiding is finished, so the cards and rewards do not vanish
        // while the popup is still visible.
        Clear();
    }

    private void HandleOnHeroTapped(WrappedHeroWidget card, IUnitModel hero)
    {
        // The old highlight goes off before the new one comes on. In this order, a second tap on
        // the same card leaves it selected.
        _selected?.SetSelectionVisibility(false);
        card.SetSelectionVisibility(true);
        (_selected, _hero) = (card, hero);
        // The tiles of the previous hero go back first, or the new rewards would be added after
        // them.
        WidgetPool.ReturnAllTrackedInstances(_rewardsOwner);
        foreach (var reward in _wavesProgression.CalculatePossibleRewardsOfHonorYourHeroes(_trackIndex, hero))
            WidgetPool.GetTrackedInstance(_rewardsOwner, GuiId, WidgetPool.GetTemplate<RewardWidget>(RewardWidth, RewardHeight), _rewards).Size(RewardWidth, RewardHeight).Show(reward, default);
        // Read once at the tap, so the text keeps these numbers until another hero is tapped.
        // Without a value the pattern below does not match, and the text for no shards is used.
        var shards = HeroStep.ShardsOf(hero, Menus.Player.resourceProgression);
        _info.Say(() => $"{HudTexts.Get(KalnLocalization.Ui.HonorYourHeroes_AcceptUnitInfo, hero.Id)} {(
            shards is var (has, needs) ? HudTexts.Get("UI/HonorYourHeroes_Shards", ("AMOUNT", Numbers.Write(has)), ("MAX", Numbers.Write(needs))) : HudTexts.Get("UI/HonorYourHeroes_NoShards"))}");
        _accept.Style("button.primary").Main();
    }

    private void Clear()
    {
        ReturnAllTrackedInstancesToPool();
        // The general return above does not cover tiles tracked under the separate owner. That
        // owner is null until Build has run.
        if (_rewardsOwner != null) WidgetPool.ReturnAllTrackedInstances(_rewardsOwner);
        (_selected, _hero) = (null, null);
    }
}

/// <summary>Lets the player choose a hero to honour, and gives the rewards for it.</summary>
public sealed class ShowHonorYourHeroesPopupIfNecessaryCommand(MenuSystems menus)
{
    private const float PurchaseTooLongTimeoutInSeconds = 5;

    private IWavesProgression Waves => menus.Player.WavesProgression;
    private IViewCommandExecutor Commands => menus.viewCommandExecutor;

    public void Execute(Action? onFinished)
    {
        // With nothing to claim, onFinished runs at once, so that whatever waits for this step can
        // go on.
        if (!menus.Player.FeatureUnlocker.HasUnlockedHonorYourHeroes() || !Waves.HasUnclaimedRewardsOfHonorYourHeroes())
        {
            onFinished?.Invoke();
            return;
        }
        // Belongs to one opening of the popup. It is not reset after an error or a timeout,
        // because Finish closes the popup and a new attempt goes through Execute again.
        var isClaimed = false;
        menus.honorYourHeroes.Get()!.Show(Waves.GetTrackIndexForHonorYourHeroes(), Waves.GetLineupForHonorYourHeroes(), hero =>
        {
            // A second tap is ignored.
            if (isClaimed) return;
            isClaimed = true;
            Claim(hero, onFinished);
        });
    }

    private void Claim(IUnitModel hero, Action? onFinished)
    {
        // Shared by the timeout and the answer, which both end in Finish.
        var hasFinished = false;
        // The loading popup comes before the claim, so that it is already there to be hidden when
        // the answer arrives.
        Commands.ShowLoadingPopupWithTimeout("UI/RovarUzaRudido_ConnectingToServer", PurchaseTooLongTimeoutInSeconds, () => Finish(null));
        Waves.ClaimRewardsOfHonorYourHeroes(hero, Finish);

        // The result is null when the server does not answer in time. Rewards that come later wait in the inbox.
        void Finish(IDelayedRewardsResponseResult? result)
        {
            // If the timeout fires at 5 seconds and the answer comes at 7, the second call stops
            // here, and onFinished is not passed on twice.
            if (hasFinished) return;
            hasFinished = true;
            menus.honorYourHeroes.Get()!.AnimateHide();
            Commands.HideLoadingPopup();
            // Each branch either runs onFinished or hands it to the popup or sequence it opens, so
            // a new case must do the same or the caller is left waiting.
            switch (result)
            {
                case null: Commands.ShowSimpleMessagePopup("UI/RovarUzaRudido_ConnectingToServer_TooLong", onFinished); break;
                case ErrorDelayedRewardsResponseResult: Commands.ShowSimpleMessagePopup("UI/RovarUzaRudido_ConnectingToServer_Error", onFinished); break;
                // Matches only when rewards are present. They are claimed first, and the sequence
                // shows the result after the hero unlock conversion, which can differ from the
                // list in the answer.
                case SuccessfulDelayedRewardsResponseResult { DelayedRewards: { rewards: not null } rewards }:
                    Commands.ShowGenericRewardSequence(menus.Player.productsProgression.ClaimDelayedRewards(rewards).Rewards.ResultAfterHeroUnlockConversion, onFinish: onFinished);
                    break;
                // A success without rewards ends here: there is nothing to show, so the caller
                // goes on directly.
                default: onFinished?.Invoke(); break;
            }
        }
    }
}

public sealed partial class ViewCommandExecutor
{
    public void ShowHonorYourHeroesPopupIfNecessary(Action? onFinished) => new ShowHonorYourHeroesPopupIfNecessaryCommand(menus).Execute(onFinished);
}
