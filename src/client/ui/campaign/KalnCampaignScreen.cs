using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<KalnCampaignScreen> campaignScreen => field ??= navigation.CreateMenu<KalnCampaignScreen>(it => it.Init(Player));
}

/// <summary>The map of all campaigns of one type, part by part: the road to each boss, the stars that were won and the chests that they open.</summary>
[Route(ScreenType.BattleCampaign)]
public sealed partial class KalnCampaignScreen : PageScreen, IOpensAt<CampaignPlace>
{
    /// <summary>The ids under which the player's actions on this page are tracked.</summary>
    public enum GuiElementId { Screen = 0, Chapter = 1 }

    /// <summary>One part of a campaign, or a campaign that is locked.</summary>
    private readonly record struct VisibleScrollElement(ICampaignProgression Campaign, int Part, bool IsLocked);

    private const float ShadeHeight = 430, PanelHeight = 214;

    private readonly List<VisibleScrollElement> _elements = [];
    private UserProgression _player = null!;
    private PageStage _stage = null!;
    private LevelMapWidget _map = null!;
    private LockedChapterWidget _lockedChapter = null!;
    private ChapterProgressWidget _chapter = null!;
    private Image _panel = null!;
    private Button _modes = null!;
    private ImprovementWidget _otherModes = null!;
    private CampaignStarChestsProgressBar _starChests = null!;
    private LinkedCampaignWidget _linkedCampaign = null!;
    private CampaignType _type;

    /// <summary>The animated change from a campaign to its elite campaign, or back.</summary>
    private Appearance? _switched;
    private CampaignAddress? _battleToShow;

    /// <summary>Whether this part of the campaign was asked for, and not only the campaign.</summary>
    private bool _isPartChosen;
    private int _displayed;

    protected override string? Title => null;
    protected override bool IsOpen => true;
    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } =
        [ResourceBarContentType.Gold, ResourceBarContentType.RaidTicket, ResourceBarContentType.Stamina, ResourceBarContentType.Gems];

    private VisibleScrollElement Displayed => _elements[_displayed];
    private ICampaignProgressions Campaigns => _player.campaignProgressions;

    public void Init(UserProgression player) => _player = player;

    public void OpenAt(CampaignPlace place)
    {
        _isPartChosen = place.Battle != null;
        if (place.Battle is { } battle) SetBattleToShow(battle);
        else SetCampaignToShow(place.Type, place.CampaignId);
    }

    /// <param name="campaignId">The campaign; null for the one in which the player looked or fought last.</param>
    private void SetCampaignToShow(CampaignType type, string? campaignId)
    {
        // Campaigns of events have a page of their own.
        _type = Campaigns.GetCampaigns(type) == null ? CampaignType.Standard : type;
        // The wanted place belongs to another type of campaign.
        if (_battleToShow?.CampaignType != _type) _battleToShow = null;
        if (campaignId != null && Campaigns.GetCampaign(type, campaignId) is { } campaign) _battleToShow = LastReached(campaign);
    }

    private void SetBattleToShow(CampaignAddress battle)
    {
        SetCampaignToShow(battle.CampaignType, null);
        _battleToShow = battle;
    }

    /// <summary>Each campaign has an ambience of its own, which the map plays.</summary>
    protected internal override void PlayAmbience(SoundPlayer sounds) { }

    protected internal override Func<bool> GetWayBack()
    {
        var (navigation, type, campaign) = (Menus.navigation, _type, Displayed.Campaign);
        CampaignAddress battle = new(Displayed.Part * campaign.LevelsPerPart, type, campaign.CampaignId);
        return () =>
        {
            navigation.ToCampaign(type, campaign.CampaignId, battle);
            return true;
        };
    }

    public override void Show()
    {
        // Stars that are still being counted belong to the campaign that was shown before.
        if (_winAnimation != null && _battleToShow is { } wanted && wanted.CampaignId != Displayed.Campaign.CampaignId) InstantlyFinishWinAnimationSequence();
        BuildElements();
        if (_elements.Count == 0)
        {
            // No campaign of this type can be seen yet.
            (_type, _battleToShow) = (CampaignType.Standard, null);
            BuildElements();
        }
        Campaigns.MarkAllPendingLocationsAsReached();
        _lastBattle = Campaigns.GetLastCampaignBattleData(_type);
        if (_lastBattle is { } battle)
        {
            Campaigns.GetCampaign(_type, battle.campaignId!)!.ResetLastCampaignBattleData();
            CampaignAddress fought = new(battle.locationIndex, _type, battle.campaignId!);
            // Shows the campaign of the last battle, unless the player has asked for another place.
            if (_battleToShow is not { } asked || asked.CampaignId == fought.CampaignId && (!_isPartChosen || asked.Part == fought.Part)) _battleToShow = fought;
            else _lastBattle = null;
        }
        _displayed = Find(_battleToShow ?? GetDefaultBattleToShow());
        _battleToShow = null;
        Campaigns.SetLastViewedCampaign(_type, Displayed.Campaign.CampaignId);
        var won = _lastBattle is { won: true } victory ? victory : default(LastCampaignBattleDto?);
        SoundPlayer.Instance?.UpdateCampaignScreenAmbience(Displayed.Campaign.CampaignId, forceUpdate: true);
        base.Show();
        // Rewards are shown before the map reacts to taps. Later the popup would open under the player's finger.
        if (won is { } last)
        {
            (_isTellingGains, _celebrating) = (true, this);
            ViewCommandExecutor.ShowCampaignUnlockedPopupIfNecessary(() => TellGains(() => ShowWinAnimationForLevel(last)));
        }
        else TellGains(() => GoOn(hasWon: false));
    }

    /// <summary>Banners wait while stars are being counted, as the player is watching those.</summary>
    protected internal override bool HasBanners => !IsCelebrating;

    protected override PageStage BuildStage() => _stage = PageStage.Open(Head, CampaignLand.Mood, CampaignLand.Ambient);

    protected override void Build()
    {
        _map = LevelMapWidget.Create(this, _stage, _player, HandleLevelTapped, TurnPage, by => _chapter.LerpBossPortraitScale(Displayed.Part + by),
            by => _displayed + by >= 0 && _displayed + by < _elements.Count ? new CampaignPart(_elements[_displayed + by].Campaign, _elements[_displayed + by].Part) : null);
        var shade = Parts.Shade("up", "night/92", this).RectTransform;
        (shade.AnchorMin, shade.OffsetMin, shade.Transform.SiblingIndex) = (new(0, 1), new(0, -ShadeHeight), 0);
        _chapter = ChapterProgressWidget.Create(Head, HandleBossPortraitTapped, TurnPage, TurnCampaign, HandleOnCampaignNameTapped, source => TellOfBoss(Displayed.Part, source), OnHeadlinePressed);
        _lockedChapter = LockedChapterWidget.Create(
            this, Body, ViewCommandExecutor, anchor => TooltipManager.ShowCharacterRestrictionForCampaign(anchor, Displayed.Campaign, _player.UnitProgression, null, null));

        var row = Row(Body);
        row.ChildAlignment = Align.LowerRight;
        _panel = Shape.New<Image>("Stars", "sheet", row).Size(PageLayout.Width, PanelHeight);
        _panel.SceneObject.Add<NoBanners>();
        _starChests = CampaignStarChestsProgressBar.Create(_panel, ViewCommandExecutor, _player.productsProgression, ClaimStarChestOfCurrentPart, HandleOnStarChestAreaTapped);
        _linkedCampaign = LinkedCampaignWidget.Create(_panel, ToLinkedCampaign);
        _modes = Act("UI/CampaignScreen_AllModes", "button.info", Body, Menus.navigation.ToGameModes, "sword");
        _modes.SceneObject.Add<LayoutElement>().Ignore = true;
        // The button's dot shows what the battle tab counts apart from the campaigns on this page.
        _otherModes = ImprovementWidget.SetUp(_modes, () => ImprovementState.Green(
            _player.ImprovementCalculator.GetForBattleTab().amount - _player.ImprovementCalculator.GetForCampaignGameModeButton(_type, null).amount), x: -8, y: -8);
        PlaceModes();
    }

    protected override void OnRectChanged()
    {
        base.OnRectChanged();
        if (_modes != null) PlaceModes();
    }

    /// <summary>In a wide window the button stands beside the stars, otherwise above them.</summary>
    private void PlaceModes() => At(_modes, Align.LowerLeft, 0, PageLayout.IsWide ? 0 : PanelHeight + 12, 340, PageLayout.IsWide ? 112 : 88);

    protected override void Fill()
    {
        // A campaign may have been unlocked meanwhile, so that the list is built again.
        var (campaign, part, _) = Displayed;
        BuildElements();
        _displayed = Find(campaign, part);
        var isLocked = Displayed.IsLocked;
        if (!isLocked) _player.FeatureUnlocker.TryMark(Seen.Campaign, [CampaignAddress.GetUniqueCampaignId(_type, campaign.CampaignId)]);
        SoundPlayer.Instance?.UpdateCampaignScreenAmbience(campaign.CampaignId, forceUpdate: false);
        _chapter.Show(campaign, part, GetKnownBoss(part), _player.ImprovementCalculator);
        _chapter.ShowTurns(
            hasPrevious: _displayed > 0, hasNext: _displayed < _elements.Count - 1, hasPreviousCampaign: _elements[0].Campaign != campaign, hasNextCampaign: _elements[^1].Campaign != campaign,
            CountNews(-1), CountNews(1));
        _map.Show(campaign, part, campaign.GetTeller(Campaigns) ?? BestHero);
        var gained = 0;
        if (_lastBattle is { } battle && battle.campaignId == campaign.CampaignId && battle.locationIndex / campaign.LevelsPerPart == part)
        {
            gained = IsLesson(battle) ? 0 : battle.stars - battle.previousNumberOfStars;
            if (battle.won && gained > 0) ShowAsBefore(battle);
        }
        _panel.SceneObject.SetActive(!isLocked);
        // In a part that the player has not reached yet there are no stars to show. The button to the linked campaign stays.
        _panel.Enabled = campaign.GetLastLocationIndexReached() / campaign.LevelsPerPart >= part;
        _starChests.SceneObject.SetActive(_panel.Enabled);
        _modes.SceneObject.SetActive(!isLocked && HasOtherModes);
        _otherModes.UpdateState();
        var battles = Math.Min(campaign.LevelsPerPart, campaign.GetNumberOfLocations() - part * campaign.LevelsPerPart);
        if (!isLocked) _starChests.Setup(campaign.GetCampaignStarChestStateForPart(part), Math.Max(0, gained), battles, part == 0 ? campaign.AMOUNT_OF_TUTORIAL_LEVELS : 0);
        _linkedCampaign.Show(campaign, Campaigns.GetLinkedCampaign(_type, campaign.CampaignId));
        _lockedChapter.Show(isLocked ? campaign : null, _player);
    }

    protected override void HideInternal()
    {
        InstantlyFinishWinAnimationSequence();
        base.HideInternal();
    }

    /// <param name="side">-1 for the campaigns before this one, 1 for those after it.</param>
    private int CountNews(int side) => _elements.Select(it => it.Campaign).Distinct().Where(it => Math.Sign(it.CampaignIndex - Displayed.Campaign.CampaignIndex) == side)
        .Sum(it => _player.ImprovementCalculator.GetForCampaignGameModeButton(_type, it.CampaignId).amount);

    /// <summary>Whether the button to the other game modes is shown. During the first part there are none, until a mirror campaign is unlocked, to which no arrow leads.</summary>
    private bool HasOtherModes => _player.FeatureUnlocker.CanDownloadDLC() || Campaigns.GetCampaigns(CampaignType.Mirror)?.Values.Any(it => !it.IsLocked()) == true;

    private string BestHero => _player.UnitProgression.GetUnlockedUnits().MaxBy(it => it.GetPower())!.Id;

    // Pages

    private void BuildElements()
    {
        _elements.Clear();
        foreach (var campaign in (Campaigns.GetCampaigns(_type)?.Values ?? []).OrderBy(it => it.CampaignIndex))
        {
            // Locked campaigns are only listed once the player has finished the beginning. Locked elite campaigns tell on the map of their normal campaign what unlocks them.
            if (campaign.IsLocked())
            {
                if (_player.FeatureUnlocker.CanDownloadDLC() && _type != CampaignType.Elite) _elements.Add(new(campaign, 0, IsLocked: true));
            }
            else for (var part = 0; part < campaign.Parts; part++) _elements.Add(new(campaign, part, IsLocked: false));
        }
    }

    private int Find(CampaignAddress battle) => Find(Campaigns.GetCampaign(battle.CampaignType, battle.CampaignId), battle.Part);
    private int Find(ICampaignProgression? campaign, int part) => Math.Max(0, _elements.FindLastIndex(it => it.Campaign == campaign && it.Part <= part));

    private static CampaignAddress LastReached(ICampaignProgression campaign) =>
        new(campaign.GetLastLocationIndexReached(capToMaxLocationIndex: true), campaign.CampaignType, campaign.CampaignId);

    /// <summary>The player's place in the campaign that was looked at last, or else in the one that was fought last.</summary>
    private CampaignAddress GetDefaultBattleToShow()
    {
        foreach (var id in (ReadOnlySpan<string?>)[Campaigns.GetLastViewedCampaignId(_type), Campaigns.GetLastPlayedCampaignId(_type)])
            if (id != null && Campaigns.GetCampaign(_type, id) is { } campaign && !campaign.IsLocked()) return LastReached(campaign);
        return LastReached(_elements[0].Campaign);
    }

    private void TurnPage(int by) => Turn(_displayed + by);

    /// <summary>Goes to the player's place in the previous or next campaign.</summary>
    private void TurnCampaign(int by)
    {
        var next = by < 0 ? _elements.FindLastIndex(_displayed, it => it.Campaign != Displayed.Campaign) : _elements.FindIndex(_displayed, it => it.Campaign != Displayed.Campaign);
        if (next >= 0) Turn(Find(LastReached(_elements[next].Campaign)));
    }

    private void Turn(int to)
    {
        InstantlyFinishWinAnimationSequence();
        if (to >= _elements.Count)
            KalnViewLogger.Log(
                "KalnCampaignScreen.OnSnap: value >= _visibleScrollElements.Count", KalnCore.LogTopic.Campaign, KalnCore.LogLevel.Error,
                KalnCore.StackDict.New("value", to, "_visibleScrollElements.Count", _elements.Count));
        if (to < 0 || to >= _elements.Count || to == _displayed) return;
        Menus.Tracking.GuiInteraction(GuiId, GuiElementId.Chapter, TrackingActionTypeId.GuiIsInteractedWith);
        _displayed = to;
        // Remembers the campaign for the next visit, unless it is locked.
        if (!Displayed.IsLocked)
        {
            Campaigns.SetLastViewedCampaign(_type, Displayed.Campaign.CampaignId);
            _battleToShow = null;
        }
        Refresh();
    }

    // Taps

    /// <summary>Taps any battle of the shown part, even a locked one. For automatic players that test the game.</summary>
    public void Debug_TapRandomLevelButton()
    {
        if (_map.GetRandomButton() is { } button) HandleLevelTapped(button);
    }

    /// <summary>Called with each battle that the player chooses.</summary>
    internal Action<ICampaignProgression, int>? OnLevelTapped { get; set; }

    private void HandleLevelTapped(LevelButton button)
    {
        var campaign = Displayed.Campaign;
        if (campaign.IsLocked()) Tell((title, text) => (title.Term, text.Term) = ("UI/CampaignScreen_LockedLevel_Title", LockedChapterWidget.GetReason(campaign)));
        else if (button.IsLocked) Tell(KalnLocalization.Tooltips.Campaign_EndOfContent);
        else if (campaign.GetLastLocationIndexReached() < button.LocationIndex) Tell(KalnLocalization.Tooltips.Campaign_LockedLevel);
        else if (button.LocationIndex < campaign.AMOUNT_OF_TUTORIAL_LEVELS && campaign.HasWonLocation(button.LocationIndex)) Tell(KalnLocalization.Tooltips.Campaign_TutorialLevel);
        else
        {
            InstantlyFinishWinAnimationSequence();
            if (button.LocationIndex >= campaign.FIRST_LOCKED_LEVEL_FOR_PLAYERS) FlyoutManager.ShowGenericMessage(text => text.SetRawText("Cheat mode enabled;\notherwise locked for players"), button.TooltipAnchor);
            OnLevelTapped?.Invoke(campaign, button.LocationIndex);
            ViewCommandExecutor.ShowCampaignBattlePreviewPopup(campaign.CampaignId, button.LocationIndex, campaign.CampaignType);
        }

        void Tell(ShowTitleDescriptionCallback text) => TooltipManager.ShowTitleDescription(button.TooltipAnchor, ArrowPosition.Down, text);
    }

    private void ClaimStarChestOfCurrentPart()
    {
        var (campaign, part, _) = Displayed;
        var chests = campaign.GetCampaignStarChestStateForPart(part);
        if (!chests.IsPendingClaim || campaign.ClaimStarChestForPart(part) is not { } loot) return;
        _battleToShow = new((part + 1) * campaign.LevelsPerPart - 1, _type, campaign.CampaignId);
        Menus.Refresh();
        ViewCommandExecutor.ShowChestUnlock(new ChestId(chests.StarsForPartConfig[chests.AmountClaimed].chestId), loot.Rewards, KalnChestScreen.Style.FlyInChestAndWaitForOpening, new()
        {
            OnOneShotFinishedHiding = _ =>
            {
                _starChests.AnimateProgress();
                // At the next visit the map opens at the player's next battle again, and not at the part with this chest.
                ViewCommandExecutor.ShowAdditionalUnlockSequencesIfNeeded(() => _battleToShow = null, ResourceCategory.PendingHeroUnlocks, true, true);
            },
        });
    }

    /// <summary>The button back lies at the same place, so that the second of two quick taps is ignored.</summary>
    private void ToLinkedCampaign(ICampaignProgression linked)
    {
        if (_switched is { IsRead: false }) return;
        if (linked.IsLocked())
        {
            FlyoutManager.ShowGenericMessage(LinkedCampaignWidget.GetReason(linked), _linkedCampaign.SceneObject);
            return;
        }
        _switched = Appearance.Now;
        ViewCommandExecutor.ToCampaign(true, linked.CampaignType, null, new CampaignAddress((Displayed.Part + 1) * linked.LevelsPerPart - 1, linked.CampaignType, linked.CampaignId));
    }

    private void HandleOnStarChestAreaTapped() => TooltipManager.ShowDescription(
        _starChests.Star.SceneObject, ArrowPosition.Down, Displayed.Campaign.AreAllStarChestsClaimedForPart(Displayed.Part)
            ? KalnLocalization.Tooltips.Campaign_StarChestCompleted
            : Displayed.Campaign.GetCampaignStarChestStateForPart(Displayed.Part).IsPendingClaim ? KalnLocalization.Tooltips.Campaign_StarChestReady : KalnLocalization.Tooltips.Campaign_StarChestNotCompleted);

    /// <summary>Goes to the boss' part. When that is shown already or locked, the boss is explained.</summary>
    private void HandleBossPortraitTapped(int part, SceneObject source)
    {
        if (Displayed.IsLocked || part == Displayed.Part) TellOfBoss(part, source);
        else Turn(Find(Displayed.Campaign, part));
    }

    /// <summary>The boss of a part; null when it is a hero that is only announced.</summary>
    private string? GetKnownBoss(int part) =>
        Displayed.Campaign.GetBossId(part) is { } boss && _player.UnitProgression.GetLockedType(_player.UnitProgression.GetVisualUnitId(boss)) != UnitLockedType.ComingSoon ? boss : null;

    private void TellOfBoss(int part, SceneObject source)
    {
        if (GetKnownBoss(part) is not { } boss) return;
        if (Displayed.IsLocked) TooltipManager.ShowTitle(source, ArrowPosition.Up, title => KalnLocalization.Units.UnitLongName(title, boss), useOldText: false);
        else TooltipManager.ShowTitleDescription_InfoInTopAndBottom(source, ArrowPosition.Up, (title, description, top, bottom) =>
        {
            KalnLocalization.Tooltips.Campaign_Boss3d_TopInfo(top);
            KalnLocalization.Tooltips.Campaign_Boss3d_Title(title, boss);
            KalnLocalization.Tooltips.Campaign_Boss3d_Description(description, boss);
            KalnLocalization.Tooltips.Campaign_Boss3d_BottomInfo(bottom);
        });
    }

    private void OnHeadlinePressed(SceneObject anchor)
    {
        if (Displayed.Campaign.GetFactionId(Displayed.Part) is not { } faction) return;
        TooltipManager.ShowTitleDescription(anchor, ArrowPosition.Up, (title, text) => KalnLocalization.Tooltips.Campaign_Headline(title, text, faction));
    }

    private void HandleOnCampaignNameTapped() => TooltipManager.ShowDescription(
        _chapter.SceneObject, ArrowPosition.Up, text => KalnLocalization.Ui.CampaignDescription(text, Displayed.Campaign.CampaignId, _type));
}
