/*
 * Lists the rewards and unequipped items that a hero's reset gives back, sorted into sections, and
 * passes the player's confirmation on. Init supplies the progressions that rank upgrades and
 * items, and has to run before Show. Build makes one section for each entry of _kinds, and Show
 * fills them by position from its own array of the same order. The data given to Show is kept,
 * because the confirm button needs its action later.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Init runs as part of the creation, so the progressions are there before anyone can call
    /// Show.
    /// </summary>
    public IMenu<UnitResetSummaryPopup> unitResetSummary => field ??= Create<UnitResetSummaryPopup>(it => it.Init(Player.UpgradeProgression, Player.itemProgression));
}

/// <summary>Lists what the player gets back when a hero is reset.</summary>
public sealed class UnitResetSummaryPopup : PanelPopup
{
    /// <param name="BaseStarLevel">The number of stars that the hero starts again with.</param>
    /// <param name="OnConfirmAction">Called when the player confirms. It also decides whether the popup closes.</param>
    public sealed record UnitResetSummaryPopupData(DelayedRewards DelayedRewards, DelayedRewardsInboxItemUnitResetContext Context, int BaseStarLevel, Action? OnConfirmAction);

    private const float FaceSize = 190, TileWidth = 138, TileHeight = 146, MostHeight = 900;

    /// <summary>
    /// The headings of the sections, matched by index with the kinds array in Show. An entry added
    /// here needs its sequence at the same place there, or the lookup goes past the end or fills
    /// the wrong section.
    /// </summary>
    private static readonly string[] _kinds = ["UI/DropChances_Resources", "Loot/token", "Loot/orb", "UI/Inventory_Upgrades", "UI/HeroCollection_Items"];

    private readonly List<(SceneObject Place, WidgetList<RewardWidget> Tiles)> _sections = [];
    private IUpgradeProgression _upgradeProgression = null!;
    private IItemProgression _itemProgression = null!;
    private UnitResetSummaryPopupData _data = null!;
    private Image _avatar = null!;
    private TextLabel _headline = null!, _subHeadline = null!, _comesBack = null!;
    private UnitStarsAndLaurels _stars = null!;
    private SceneObject _eventNote = null!;
    private Button _continue = null!;
    private ScrollRect _scroll = null!;

    public void Init(IUpgradeProgression upgradeProgression, IItemProgression itemProgression) => (_upgradeProgression, _itemProgression) = (upgradeProgression, itemProgression);

    public void Show(UnitResetSummaryPopupData data)
    {
        // Clears the tiles of the last hero, which would otherwise stay in front of the new ones.
        ReturnAllTrackedInstancesToPool();
        _data = data;
        var (context, rewards) = (data.Context, data.DelayedRewards.rewards);
        _avatar.Sprite = KalnVisuals.UnitRoundPortraitSprite(context.unitId!);
        _headline.Say(KalnLocalization.UnitReset.UnitReset_Summary_Popup_Preview_Title, context.unitId!);
        _subHeadline.Say(KalnLocalization.UnitReset.UnitReset_Summary_Popup_Preview_Title_Rarity, context.rarity);
        _stars.SceneObject.SetActive(context.eventUnit);
        _eventNote.SetActive(context.eventUnit);
        _stars.Show(data.BaseStarLevel);
        // Items come separately from the rewards and are turned into rewards here so that the same
        // tiles can show them; null gives an empty list.
        List<Reward> items = [.. context.unequippedItems?.Select(it => Reward.ForItem(it.itemId!, it.amount)) ?? []];
        // These queries run only when they are read, once for the tiles and once for Any. The
        // first keeps the order of the rewards, while the others put the highest category or
        // rarity first.
        IEnumerable<Reward>[] kinds =
        [
            rewards.Where(it => it.IsXpBook() || it.IsMachinesOfWarToken() || it.ResourceCategory is ResourceCategory.Global or ResourceCategory.Shards),
            rewards.Where(it => it.ResourceCategory?.IsAbilityToken() == true).OrderByDescending(it => it.ResourceCategory),
            rewards.Where(it => it.ResourceCategory?.IsHeroAscensionOrb() == true).OrderByDescending(it => it.ResourceCategory),
            rewards.Where(it => it.Type == RewardType.Upgrade).OrderByDescending(it => _upgradeProgression.GetRarityOf(it.Id!)),
            items.OrderByDescending(it => _itemProgression.RarityOfItem(new ItemConfigId(it.Id!))),
        ];
        foreach (var (i, (place, tiles)) in _sections.Index())
        {
            foreach (var reward in kinds[i]) tiles.Add().Show(reward, new() { HideGreenDot = true });
            // A section with nothing in it disappears together with its heading.
            place.SetActive(kinds[i].Any());
        }
        // Rewards decide first: one reward or more gives ComesBack, no rewards but two items give
        // OnlyItems, and neither gives Nothing.
        _comesBack.Say($"UI/UnitReset_Summary_Popup_{(rewards.Count > 0 ? "ComesBack" : items.Count > 0 ? "OnlyItems" : "Nothing")}");
        // Only rewards count here, so a hero who gives back nothing but items also gets the
        // button.off style.
        _continue.Style(rewards.Count == 0 ? "button.off" : "button.primary");
        AnimateShow();
        // Comes after the tiles and sections are set, since the height depends on them; MostHeight
        // is the limit.
        _scroll.FitHeight(MostHeight);
    }

    /// <summary>
    /// Does not close the popup itself, as that is left to the action; without an action a tap does
    /// nothing.
    /// </summary>
    public void HandleOnConfirmTapped() => _data.OnConfirmAction?.Invoke();

    protected override void Build()
    {
        var head = Row(Body, 24);
        _avatar = Shape.New<Image>("Face", "", head).Size(FaceSize, FaceSize);
        Shape.New<Image>("Frame", "frame.own", _avatar).Stretch(-4, -4, -4, -4);
        var words = Stack(head, 8).Grow();
        (_headline, _subHeadline) = (Text("", "title", words), Text("", "heading", words));
        _stars = UnitStarsAndLaurels.Create(words);
        _stars.Get<HorizontalLayout>()!.ChildAlignment = Align.MiddleLeft;
        _eventNote = Text("UI/UnitReset_Summary_Popup_EventHero", "caption", words).In("muted+30").SceneObject;
        _comesBack = Text("", "body", Body).In("muted+30");
        var list = Scroll(Body);
        // Scroll returns the content, not the scroll view, so the ScrollRect is fetched from its
        // parent.
        _scroll = list.Transform.Parent!.Get<ScrollRect>()!;
        foreach (var name in _kinds)
        {
            var section = Stack(list, 8);
            Text(name, "caption", section).In("muted+30");
            // The place is the whole section with its heading, so hiding it hides both, while the
            // tiles go into the grid below the heading.
            _sections.Add((section.SceneObject, new(this, Grid(section, TileWidth, 12), TileWidth, TileHeight)));
        }
        _continue = Act(KalnLocalization.UnitReset.UnitReset_Summary_Popup_Button_Continue, "button.primary", Body, HandleOnConfirmTapped);
        _continue.SceneObject.Add<Irrevocable>();
    }
}
