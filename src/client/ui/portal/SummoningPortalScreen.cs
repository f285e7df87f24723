using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<SummoningPortalScreen> summoningPortal => field ??= Create<SummoningPortalScreen>();
}

/// <summary>The gate: what a summon costs, how likely what comes, and when it is a hero for certain.</summary>
[Route(ScreenType.SummoningPortal)]
public sealed class SummoningPortalScreen : PageScreen
{
    /// <summary>How the shop calls this place.</summary>
    public const string DisplayLocation = "summoningPortal";

    private const float ButtonHeight = 164;
    private static readonly Color Ambient = new(0.40f, 0.42f, 0.78f);

    private readonly List<(string Id, CostButton Button)> _portals = [];
    private TextLabel _mercy = null!;
    private RectProgressBar _misses = null!;
    private SceneObject _hasMercy = null!, _waiting = null!;
    private HorizontalLayout _odds = null!;
    private SummoningPortalShopWidget _progress = null!;

    protected override string Title => "UI/Portal_Title";

    protected internal override IReadOnlyList<ResourceBarContentType> Resources { get; } = [ResourceBarContentType.Requisitions, ResourceBarContentType.Gems];

    private IProductProgression Products => Menus.Player.productsProgression;

    protected override PageStage BuildStage()
    {
        var stage = PageStage.Open(Head, Mood.Stage, Ambient);
        foreach (var part in (ReadOnlySpan<SceneObject>)[
            PlaceArt.Sanctum(Color.Rgb(0x151238), Color.Rgb(0x3A2470), Color.Rgb(0x8A5CFF), 3.2f, 5.4f), StageArt.Hall(), StageArt.Podium(Palette.Violet), StageArt.Portal(Palette.Violet)])
            part.Transform.SetParent(stage.Transform, false);
        stage.Look(new(0, 3.9f, -18.2f), new(0, 2.75f, 0), 22.5f, 0.78f);
        stage.Camera.Calm = true;
        return stage;
    }

    protected override void Build()
    {
        var sheet = Shape.New<Image>("Sheet", "sheet", Body).Stretch(-PageLayout.Edge, -PageLayout.Edge * 2, -PageLayout.Edge, -PageLayout.Edge);
        (sheet.RaycastTarget, sheet.SceneObject.Add<LayoutElement>().Ignore) = (true, true);
        _waiting = Act("UI/Portal_Waiting", "button.primary", Body, HandleOnWaitingTapped).Breathe().SceneObject;
        var mercy = Stack(Body, 10).Tap(HandleOnChancesTapped);
        _hasMercy = mercy.SceneObject;
        var words = Row(mercy);
        Text("UI/Portal_Mercy", "heading", words).Grow();
        _mercy = Text("", "body", words).In("gold");
        _misses = Progress(mercy, "bar.fill");
        _progress = SummoningPortalShopWidget.Create(Body, this, HandleOnClaimTapped, ViewCommandExecutor.ShowSummoningPortalRewardInspectionPopup);
        var buttons = Row(Body, 16);
        foreach (var portal in Products.GetAllNonEventSummoningPortalIds())
        {
            var isMain = Products.HasSummoningPortalDecoration(portal);
            var button = CostButton.Create(
                KalnLocalization.Ui.SummoningPortalPurchaseButtonTerm(portal, isMain), isMain ? "button.primary" : "button.info", buttons,
                () => ViewCommandExecutor.OpenSummoningPortal(portal), isMain ? 600 : 380, ButtonHeight).Grow();
            if (isMain) button.Breathe(0.015f);
            _portals.Add((portal, button));
        }
        _odds = Row(Body, 10, "pill.low").Tap(HandleOnChancesTapped);
        (_odds.Padding, _odds.ChildAlignment) = (new(26, 20, 14, 14), Align.MiddleLeft);
    }

    protected override void Fill()
    {
        foreach (var (portal, button) in _portals) button.Show([.. (Products.GetActiveSummoningPortalCosts(portal) ?? []).Select(cost => Cost.Of(cost, Menus.Player.resourceProgression))]);
        _waiting.SetActive(GetWaiting() != null);
        var track = Menus.Player.TieredProgressRewardsProgression;
        var progress = track.GetProgress(TieredProgressRewardInstances.SummoningProgressComponentUuid);
        _progress.Show(progress, progress == null ? null : (track.GetNextRewardToClaim(progress.NextRewardToClaim) as PossibleDropTableReward)?.PossibleReward.Reward);
        foreach (var old in _odds.Transform.Cast<Transform>().ToArray()) Destroy(old.SceneObject);
        if (_portals is not [var (first, _), ..]) return;
        ShowDropChancesPopupCommand chances = new(Menus);
        var (entries, mercy) = chances.GetPortalChances(first);
        _hasMercy.SetActive(mercy?.rollsLeftForGuaranteedHit > 0);
        if (mercy?.rollsLeftForGuaranteedHit > 0)
        {
            if (mercy.isNextRollGuaranteedHit) _mercy.Say("UI/Portal_MercyNow");
            else _mercy.Say("UI/Portal_MercyIn", ("AMOUNT", mercy.rollsLeftForGuaranteedHit));
            _misses.Init(mercy.totalRollsForGuaranteedHit, hideText: true);
            _misses.ImmediatelySetValue(mercy.rollsWithoutHit);
        }
        foreach (var (kind, chance) in DropChanceKind.GetShares(entries))
        {
            var place = Row(_odds, 8).Grow();
            place.ChildAlignment = Align.MiddleLeft;
            Picture(kind.Picture, place, Align.MiddleCenter, 0, 0, 60, 60).Flow();
            Text(DropChanceTexts.Percent(chance, "0.#"), "number", place);
        }
        Sign("info", "muted", _odds, 48);
    }

    private void HandleOnChancesTapped() => ViewCommandExecutor.ShowDropChancesPopupOfSummoningPortal(_portals[0].Id, null, null);

    private void HandleOnClaimTapped() => ViewCommandExecutor.ClaimNextTieredProgressReward(
        TieredProgressRewardInstances.SummoningProgressComponentUuid, _progress.Transform, Menus.Refresh, _ => Menus.Refresh(), "UI/Portal_Opening",
        "UI/ShopScreen_Purchase_SummoningPortal_TooLong", "UI/ShopScreen_Purchase_SummoningPortal_Error");

    /// <summary>An answer that came too late for whoever had asked.</summary>
    private DelayedRewardsInboxItem? GetWaiting() =>
        Menus.Player.InboxProgression.GetInboxItems().OfType<DelayedRewardsInboxItem>().FirstOrDefault(it => it.HasValidRewards(DelayedRewardsSource.SummoningPortal));

    private void HandleOnWaitingTapped()
    {
        if (GetWaiting() is { } item) ViewCommandExecutor.OpenDelayedSummoningPortal(new(item), Menus.Refresh);
    }
}
