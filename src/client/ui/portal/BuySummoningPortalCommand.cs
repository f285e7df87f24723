/*
 * Takes a summon from the confirmation popup to the return to the portal, and lets the client
 * start it through three methods of ViewCommandExecutor. One SummonPurchaseContext goes through
 * the callbacks of each round: Ask fills in the price, ShowSummoningSequence checks event and
 * price again, BeginPurchase sends the request, and HandleGameEventFinished leads to the stage and
 * the summary or aborts. The summary prepares a new context for the next summon, so the path
 * repeats until Leave. _purchasing and _purchasingUntil outlive a round and keep a second purchase
 * from starting during the first.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient;

/// <summary>
/// A summon from its confirmation to the return: the price, the purchase, the heroes and things that appear, their list, and the next summon. The rewards are granted before they are shown, so that closing a screen can't lose them.
/// </summary>
public sealed class BuySummoningPortalCommand(MenuSystems menus)
{
    /// <summary>
    /// Used twice in BeginPurchase: as the time for which _purchasing blocks others, and as the
    /// time after which the loading screen gives up.
    /// </summary>
    private const float PurchaseTooLongTimeoutInSeconds = 5;

    /// <summary>
    /// What one purchase has to remember between callbacks. It serves a single purchase, because
    /// GameEventDidFinish is not reset; a further summon needs a new context, as ShowSummary makes
    /// one.
    /// </summary>
    private sealed class SummonPurchaseContext(string portalId, bool isSummon10)
    {
        public string PortalId => portalId;
        public bool IsSummon10 => isSummon10;

        /// <summary>The portal's event; null at the permanent portal.</summary>
        public SummoningPortalEventConfigModel? EventModel { get; init; }
        /// <summary>
        /// Null at the permanent portal, but also for delayed rewards whose event no longer runs.
        /// In that case EventModel is set, and ShowSummary tells the two apart by this.
        /// </summary>
        public LiveEventId? LiveEventId { get; init; }
        /// <summary>
        /// Set only when the summon starts from the confirmation popup. It is null for delayed
        /// rewards and for summons from the summary, so callers use a null-conditional call.
        /// </summary>
        public Func<IShopConfirmSummoningPortalPopup>? CurrentConfirmPopup { get; init; }
        /// <summary>
        /// True by default, since delayed rewards come without a popup in which the player could
        /// choose.
        /// </summary>
        public bool Show3D { get; set; } = true;

        /// <summary>Called when the player leaves.</summary>
        public Action? OnFinish { get; init; }

        /// <summary>Whether the previous summon is still on the stage.</summary>
        public bool IsSummonAgain { get; init; }

        public List<ResourceAmount> Cost = [];
        /// <summary>
        /// False when there is no cost or when one has no resource type. Cost is empty then, a
        /// shortage is not explained, and the summary hides its button for another summon.
        /// </summary>
        public bool HasValidCost;
        public SummoningPortalAffordability InitialAffordability;
        /// <summary>
        /// Marks the context as settled, by an answer or by the timeout. Whichever comes second
        /// finds it true and must not show or claim anything.
        /// </summary>
        public bool GameEventDidFinish;
    }

    /// <summary>The purchase whose answer has not come yet. No other one can begin meanwhile, even if the menus have been closed.</summary>
    private SummonPurchaseContext? _purchasing;
    /// <summary>
    /// Measured in Clock.RealNow seconds. Once it has passed, _purchasing no longer blocks, so that
    /// a missing answer can't prevent summons for good.
    /// </summary>
    private double _purchasingUntil;

    private IViewCommandExecutor Commands => menus.viewCommandExecutor;
    private IProductProgression Products => menus.Player.productsProgression;
    private IResourceProgression Resources => menus.Player.resourceProgression;

    /// <summary>
    /// Without an event model there is no tenSummoningPortalId to compare with, so the portal's
    /// decoration decides whether this is the summon of ten.
    /// </summary>
    public void ExecuteForSummoningPortal(string portalId) => Ask(new(portalId, Products.HasSummoningPortalDecoration(portalId)) { CurrentConfirmPopup = GetConfirmPopup });

    /// <summary>Asks whether to summon at the portal of an event. If the event has ended meanwhile, only a message is shown.</summary>
    public void ExecuteForSummoningPortalEvent(string portalId, LiveEventId liveEventId)
    {
        // The state is checked before the model is looked up. If the event is not over but has no
        // model, nothing opens.
        if (IsOver(liveEventId)) TellThatItIsOver();
        else if (menus.Player.SummoningPortalEventProgression.GetPortalConfigModel(liveEventId) is { } model)
            Ask(new(portalId, portalId == model.tenSummoningPortalId) { CurrentConfirmPopup = GetConfirmPopup, EventModel = model, LiveEventId = liveEventId });
    }

    /// <summary>
    /// Grace counts as over as well: rewards may still be shown then, but no new summon can begin.
    /// </summary>
    private bool IsOver(LiveEventId liveEventId) => menus.Player.SummoningPortalEventProgression.GetPortalEventState(liveEventId) is LiveEventState.Grace or LiveEventState.Inactive;

    private void TellThatItIsOver()
    {
        Commands.ShowSimpleMessagePopup(ShopConfirmSummoningPortalPopup.OverTerm);
        menus.Refresh();
    }

    private IShopConfirmSummoningPortalPopup GetConfirmPopup() => menus.confirmSummoningPortal.Get()!;

    private void Ask(SummonPurchaseContext context)
    {
        // Must come before Show, which is handed Cost and InitialAffordability from the context.
        // Otherwise the popup would get an empty price.
        PutSummoningPortalCosts(context);
        var (portalId, model, token) = (context.PortalId, context.EventModel, Products.GetSummonTokenType(context.PortalId));
        menus.confirmSummoningPortal.Get()!.Show(
            portalId, context.IsSummon10, context.Cost, context.InitialAffordability, Resources.GetResourceAmount(token),
            show3D =>
            {
                // Kept in the context, from which ShowSummary copies it, so the choice also holds
                // for the following summons.
                context.Show3D = show3D;
                ShowSummoningSequence(context, isFromSummaryPopup: false);
            },
            model == null ? ShowChances : anchor => new ShowDropChancesPopupCommand(menus).ExplainMercy(anchor, portalId),
            () => Commands.ShowWhereToFindResourcePopup(ResourceCategory.Global, token.ToConfigString()),
            model?.popupHeaderKey, context.IsSummon10 ? model?.summon10LongDescriptionKey : model?.longDescriptionKey, context.IsSummon10 ? model?.summon10BannerKey : model?.summon1BannerKey,
            model, model == null ? null : ShowChances);

        void ShowChances(SceneObject anchor) => Commands.ShowDropChancesPopupOfSummoningPortal(portalId, model?.popupHeaderKey, MercyTextsOf(model));
    }

    internal static DropTablePopup.DropTablePopupMercyLocaOverrides? MercyTextsOf(SummoningPortalEventConfigModel? model) => model == null ? null : new(
        model.mercySystemBannerNotActiveKey, model.mercySystemBannerActiveKey, model.mercySystemTooltipNotActiveKey, model.mercySystemTooltipActiveKey,
        model.mercySystemTooltipActiveNextDropKey);

    /// <summary>Shows a summon whose answer came too late to be shown directly.</summary>
    public void ExecuteForDelayedSummoningPortal(DelayedRewards delayedRewards, Action? onFinish)
    {
        // Without a portal id there is nothing to show. The callback is still called, so that a
        // caller waiting for the end can go on.
        if (delayedRewards.context is not DelayedRewardsInboxItemSummoningPortalContext { portalId: { } portalId } portal)
        {
            onFinish?.Invoke();
            return;
        }
        var model = portal.isLiveEvent ? FindRunningEvent(portalId) : null;
        // More than one reward means a summon of ten. An event that is no longer running gets an
        // empty model and no LiveEventId: the stage still learns that it was an event, while the
        // summary offers no further summon.
        SummonPurchaseContext context = new(portalId, delayedRewards.rewards.Count > 1)
        {
            OnFinish = onFinish, EventModel = portal.isLiveEvent ? model ?? new() : null, LiveEventId = model?.liveEventId,
        };
        PutSummoningPortalCosts(context);
        // Joins the usual path where an answer arrives. BeginPurchase is skipped, so nothing is
        // paid and _purchasing stays as it is.
        HandleGameEventFinished(context, new OnlineSummoningPortalResult(delayedRewards));
    }

    /// <summary>Finds the running event of a portal, as the item in the inbox only contains the portal's id.</summary>
    private SummoningPortalEventConfigModel? FindRunningEvent(string portalId)
    {
        var events = menus.Player.SummoningPortalEventProgression;
        // Only an Active event is taken. An ended one with the same portal must not be found, or
        // the summary would offer to summon there again.
        return SummoningPortalScreen.GetEvents(events).Find(it => it.GetPortalIds().Contains(portalId) && events.GetPortalEventState(it.liveEventId) == LiveEventState.Active);
    }

    private void PutSummoningPortalCosts(SummonPurchaseContext context)
    {
        context.InitialAffordability = Products.CanAffordSummoningPortal(context.PortalId);
        var costs = Products.GetActiveSummoningPortalCosts(context.PortalId) ?? [];
        // The count is needed because TrueForAll is true for an empty list, which would make a
        // portal without costs look valid.
        context.HasValidCost = costs.Count > 0 && costs.TrueForAll(cost => cost.GetResourceType() != null);
        context.Cost = context.HasValidCost ? costs : [];
    }

    private void ShowSummoningSequence(SummonPurchaseContext context, bool isFromSummaryPopup)
    {
        // The press is ignored without a message, and the popup stays open. At 3 seconds after a
        // purchase began this returns; after 5 it goes on even if no answer came.
        if (_purchasing != null && Clock.RealNow < _purchasingUntil) return;
        if (context.LiveEventId is { } id && IsOver(id))
        {
            // The event has ended while the popup was open.
            if (isFromSummaryPopup) Leave(context);
            else context.CurrentConfirmPopup?.Invoke().AnimateHide();
            TellThatItIsOver();
            return;
        }
        // Asked again instead of using InitialAffordability, as the player's resources may have
        // changed since the popup or the summary was opened.
        switch (Products.CanAffordSummoningPortal(context.PortalId))
        {
            case SummoningPortalAffordability.Affordable:
                if (isFromSummaryPopup) menus.summoningSummary.Get()!.AnimateHide();
                else context.CurrentConfirmPopup?.Invoke().AnimateHide();
                SoundPlayer.Instance?.OnPurchaseSummoningPortal();
                BeginPurchase(context);
                break;
            case SummoningPortalAffordability.FallbackCostNotUnlockedYet:
                Commands.ShowGenericMessagePopup(
                    null, SayWhatIsMissing(Products, context.PortalId).Invoke, null,
                    GenericMessagePopup.ButtonConfig.TappableTurquoiseButton(null, KalnLocalization.Ui.Button_OK, Commands.CloseGenericMessagePopup), showCloseButtons: false);
                break;
            // With an invalid cost no case matches, so nothing happens.
            case SummoningPortalAffordability.NotEnoughResources when context.HasValidCost:
                // Finds the first cost that the player can't pay: if the first of two is covered
                // and the second is not, the result is 1. If all are covered it is -1, and no
                // popup appears.
                var lacking = context.Cost.FindIndex(cost => !Resources.HasResourceAmount(cost.Category, cost.Id!, cost.Amount));
                if (lacking < 0 || context.Cost[lacking].GetResourceType() is not { } missing) break;
                Commands.ShowNotEnoughResourcesPopup(missing, () =>
                {
                    // Just one of these two steps acts: contexts from the summary have no
                    // confirmation popup, and those from the popup don't come from the summary.
                    context.CurrentConfirmPopup?.Invoke().Hide();
                    if (isFromSummaryPopup) Leave(context);
                });
                break;
        }
    }

    /// <returns>Why the portal's button is grey; null when it is not.</returns>
    internal static Action<Localize>? WhyNot(IProductProgression products, string portalId) =>
        products.CanAffordSummoningPortal(portalId) == SummoningPortalAffordability.FallbackCostNotUnlockedYet ? SayWhatIsMissing(products, portalId) : null;

    private static Action<Localize> SayWhatIsMissing(IProductProgression products, string portalId)
    {
        // The two resource types are read now, while the text is only written when the returned
        // action gets its label.
        products.PutSummoningPortalCostTypes(portalId, out var preferred, out var fallback);
        return label => KalnLocalization.Ui.NotEnoughSummoningPortalResourcesBeforeDLC_Description(label, preferred!, fallback!);
    }

    private void BeginPurchase(SummonPurchaseContext context)
    {
        (_purchasing, _purchasingUntil) = (context, Clock.RealNow + PurchaseTooLongTimeoutInSeconds);
        // The callback may already run inside this call. _purchasing is therefore set before it,
        // as StopWaiting would otherwise clear it too early and it would stay set afterwards.
        Products.SummonFromPortalIfAffordable(context.PortalId, context.LiveEventId, sortHeroLast: true, result => HandleGameEventFinished(context, result));
        // The answer came at once and its screens are already open, so a loading screen would
        // cover them and later report a timeout.
        if (context.GameEventDidFinish) return;
        menus.summoningLoading.Get()!.Show(PurchaseTooLongTimeoutInSeconds, () =>
        {
            // If the answer still comes, the rewards go to the inbox.
            Abort(context);
            Commands.ShowSimpleMessagePopup("UI/ShopScreen_Purchase_SummoningPortal_TooLong", context.OnFinish);
        });
    }

    private void HandleGameEventFinished(SummonPurchaseContext context, ISummoningPortalResult result)
    {
        // An answer after the timeout. It must not reach ClaimDelayedRewards below, which would
        // take the rewards without showing them.
        if (context.GameEventDidFinish)
        {
            menus.Refresh();
            return;
        }
        // A local result already holds its rewards, whereas an online one has to be claimed first.
        // Everything else, errors included, gives null and is aborted below, just like an empty
        // list.
        var rewards = result switch
        {
            LocalSummoningPortalResult local => local.Rewards, OnlineSummoningPortalResult online => Products.ClaimDelayedRewards(online.DelayedRewards).Rewards, _ => null,
        };
        if (rewards is { ResultBeforeHeroUnlockConversion.Count: > 0 })
        {
            StopWaiting(context);
            ShowSummoningPortal3DScreen(context, rewards);
        }
        else
        {
            Abort(context);
            // The callback must wait for the message, which another popup could replace.
            if (result is ErrorSummoningPortalResult) Commands.ShowSimpleMessagePopup("UI/ShopScreen_Purchase_SummoningPortal_Error", context.OnFinish);
            else context.OnFinish?.Invoke();
        }
    }

    /// <summary>Ends the purchase without rewards and returns to the portal.</summary>
    private void Abort(SummonPurchaseContext context)
    {
        // A repeated summon starts with the previous stage still open, so it has to be closed
        // here. A first summon has not opened it yet.
        if (context.IsSummonAgain) LeaveStage();
        StopWaiting(context);
    }

    /// <summary>Ends the waiting for the answer.</summary>
    private void StopWaiting(SummonPurchaseContext context)
    {
        context.GameEventDidFinish = true;
        // Compared with the context because delayed rewards also pass through here without ever
        // being stored in _purchasing. They must not release a purchase that is still waiting.
        if (_purchasing == context) _purchasing = null;
        menus.summoningLoading.Try(it =>
        {
            if (!it.IsHidden()) it.AnimateHide();
        });
        menus.Refresh();
    }

    private void ShowSummoningPortal3DScreen(SummonPurchaseContext context, DetailedRewardResult rewards)
    {
        SoundPlayer.Instance?.OnEnterContext(SoundContext.SummonSequence);
        // Without the stage the screen for unlocked heroes is skipped here too. Leave asks for the
        // same PendingHeroUnlocks later.
        if (!context.Show3D)
        {
            ShowSummary(context, rewards);
            return;
        }
        menus.summoningPortal3d.Get()!.PrepareAndShowAsync(
            rewards.ResultBeforeHeroUnlockConversion.ConvertAll(ToPull), rewards.ResultAfterHeroUnlockConversion.ConvertAll(ToPull), context.EventModel != null,
            // Heroes whose blocks were skipped are shown now.
            () => Commands.ShowIfNeededUnlockedUnitScreen(() => ShowSummary(context, rewards), ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: false));
    }

    /// <summary>
    /// A reward without a rarity counts as Common, and whatever is neither a hero nor an item
    /// becomes a resource block.
    /// </summary>
    private SummoningPortal3dScreen.SummoningPortalReward ToPull(Reward reward) => new(
        reward, reward.GetRarity(menus.Player, shouldShardsUseSummoningPortalAmountsForRarity: true) ?? Rarity.Common,
        reward.Type switch { RewardType.Hero => SummonBlockType.Unit, RewardType.Item => SummonBlockType.Item, _ => SummonBlockType.Resource });

    private void ShowSummary(SummonPurchaseContext context, DetailedRewardResult rewards)
    {
        var token = Products.GetSummonTokenType(context.PortalId);
        // The old context is settled, so the next summon gets its own. OnFinish moves along and is
        // called when the player finally leaves, and IsSummonAgain lets Abort close the stage.
        SummonPurchaseContext next = new(context.PortalId, context.IsSummon10) { EventModel = context.EventModel, LiveEventId = context.LiveEventId, OnFinish = context.OnFinish, Show3D = context.Show3D, IsSummonAgain = true };
        // The price may have changed.
        PutSummoningPortalCosts(next);
        // The rewards may come from the inbox, after the event has ended.
        var isOver = next is { EventModel: not null, LiveEventId: null };
        // The price shown is that of the next summon, not the one just paid. Another summon is not
        // offered after the event, without a valid price or during a tutorial.
        menus.summoningSummary.Get()!.Show(
            rewards, next.Cost, next.InitialAffordability, Resources.GetResourceAmount(token),
            () => ShowSummoningSequence(next, isFromSummaryPopup: true), () => Leave(context), hideSummonAgainButton: isOver || !next.HasValidCost || menus.TutorialStarter?.IsAnyTutorialActive() == true, context.PortalId,
            context.IsSummon10,
            context.EventModel?.resultsHeaderKey, context.EventModel?.featuredHeroes);
        // The list only shows tokens, so that the resource bar is needed for other currencies.
        if (!context.Cost.Exists(it => it.GetResourceType() == token)) menus.summoningSummary.Get()!.ShowWhatIsLeft();
    }

    /// <summary>Leaves the stage and ends its music.</summary>
    private void LeaveStage()
    {
        // Also runs when the player chose no 3D, since the sound context was entered in that case
        // as well.
        menus.summoningPortal3d.Hide();
        SoundPlayer.Instance?.OnSummonHideSequence();
        SoundPlayer.Instance?.OnExitContext(SoundContext.SummonSequence);
    }

    /// <summary>
    /// Reached from the summary's close action, from an event that ended before a repeated summon,
    /// and from the popup about lacking resources.
    /// </summary>
    private void Leave(SummonPurchaseContext context)
    {
        menus.summoningSummary.Try(it =>
        {
            if (!it.IsHidden()) it.AnimateHide();
        });
        LeaveStage();
        menus.Refresh();
        // Campaign unlocks and draft rewards are checked only now that the summary is closed; the
        // check before the summary leaves the campaign out.
        Commands.ShowAdditionalUnlockSequencesIfNeeded(null, ResourceCategory.PendingHeroUnlocks, checkForCampaignUnlock: true, checkForDraftRewards: true);
        context.OnFinish?.Invoke();
    }
}

// Summoning
public sealed partial class ViewCommandExecutor
{
    /// <summary>
    /// Created at first use and then kept. The instance holds _purchasing, so a new one for each
    /// call would not know of a purchase that is still waiting.
    /// </summary>
    private BuySummoningPortalCommand BuySummoningPortal => field ??= new(menus);

    public void OpenSummoningPortal(string portalId) => BuySummoningPortal.ExecuteForSummoningPortal(portalId);
    public void OpenSummoningPortalEvent(string portalId, LiveEventId liveEventId) => BuySummoningPortal.ExecuteForSummoningPortalEvent(portalId, liveEventId);
    public void OpenDelayedSummoningPortal(DelayedRewards delayedRewards, Action? onFinish) => BuySummoningPortal.ExecuteForDelayedSummoningPortal(delayedRewards, onFinish);
}
