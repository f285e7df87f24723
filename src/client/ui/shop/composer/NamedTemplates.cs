using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The parts of an offer's template that are controlled by code.</summary>
public sealed class ComponentBasedOfferWidget : Behaviour
{
    private const float AdWidth = 92;

    public SceneObject TimeLeftGroup { get; internal set; } = null!;
    public TextLabel TimeLeftText { get; internal set; } = null!;
    public Button PurchaseButton { get; internal set; } = null!;
    public Button? AdsButton { get; internal set; }
    public RectTransform GreendotContainer { get; internal set; } = null!;

    /// <summary>Whether the whole poster is the button, so that its look does not change.</summary>
    internal bool IsPoster { get; set; }
    internal TextLabel Price { get; set; } = null!;
    internal HorizontalLayout PriceRow { get; set; } = null!;
    internal TextLabel[] Words { get; set; } = [];

    public void Init(Action onPurchase, Action onPurchaseWithAd)
    {
        PurchaseButton.Clicked.Add(onPurchase);
        AdsButton?.Clicked.Add(onPurchaseWithAd);
    }

    /// <summary>Shows the button for a video: beside the price, or in its place when the video is the only price.</summary>
    public void ShowAd(bool isThere, bool isOnly)
    {
        AdsButton?.SceneObject.SetActive(isThere);
        PriceRow.SceneObject.SetActive(!isOnly);
        PriceRow.Stretch(isThere ? AdWidth : 0, 6, 0, 0);
        if (!isThere || AdsButton == null) return;
        if (isOnly) AdsButton.Stretch();
        else At(AdsButton, Align.MiddleLeft, 6, 0, AdWidth - 12, PurchaseButton.RectTransform.Rect.Height - 16);
    }

    /// <param name="canPay">Whether the player can pay. The price is red otherwise.</param>
    public void Look(string style, bool canPay)
    {
        Price.Color = Theme.Color(canPay ? "white" : "enemy+35");
        if (IsPoster) return;
        var (size, breathes) = (PurchaseButton.RectTransform.SizeDelta, style == "button.primary");
        var element = PurchaseButton.Get<LayoutElement>();
        var (width, height, grows) = (element?.PreferredWidth, element?.PreferredHeight, element?.FlexibleWidth);
        PurchaseButton.Style(style).Breathe(breathes ? 0.016f : 0);
        if (PurchaseButton.Get<LayoutElement>() is { } now) (now.PreferredWidth, now.PreferredHeight, now.FlexibleWidth) = (width, height, grows);
        PurchaseButton.RectTransform.SizeDelta = size;
        foreach (var words in Words) words.Color = Theme.Color(breathes ? "goldText" : style == "button.off" ? "muted" : "text");
    }
}

/// <summary>The templates that the configuration can name. The parts that it can fill or change are marked.</summary>
public static class NamedTemplates
{
    private static readonly Dictionary<string, Action<RectTransform>> _all = new()
    {
        ["offer_card"] = OfferCard, ["offer_popup"] = OfferPopup, ["offer_stage"] = OfferStage,
        ["shop_header"] = ShopHeader, ["shop_header_offers"] = OffersHeader, ["offer_rewardbanner_green"] = place => RewardBanner(place, "green"), ["offer_rewardbanner_gold"] = place => RewardBanner(place, "goldLow"),
        ["offer_rewardbanner_violet"] = place => RewardBanner(place, "epic"),
    };

    /// <summary>Templates with a parameter, which stands after a colon in the name.</summary>
    private static readonly Dictionary<string, Action<RectTransform, string>> _families = new() { ["thing"] = ThingInLight, ["hero"] = HeroInLight, ["offer_poster"] = OfferPoster };

    public static IEnumerable<string> Ids => _all.Keys;

    /// <returns>Null for an unknown template, which is logged.</returns>
    public static SceneObject? Instantiate(string id, Transform root)
    {
        if (id == "") return null;
        var colon = id.IndexOf(':');
        var family = colon > 0 ? _families.GetValueOrDefault(id[..colon]) : null;
        var build = family != null ? place => family(place, id[(colon + 1)..]) : _all.GetValueOrDefault(id);
        if (build == null)
        {
            ComposerLog.Error($"There is no template named {id}.");
            return null;
        }
        var place = Shape.New<RectTransform>(id, "", root).Stretch();
        build(place);
        return place.SceneObject;
    }

    // Offers

    /// <summary>An offer as a row of a list: its subject, its content and its price.</summary>
    private static void OfferCard(RectTransform root)
    {
        Shape.New<Image>("Ground", "line.gold", root).Stretch();
        At(Shape.New<RectTransform>("Picture", "", root), Align.MiddleLeft, 6, 0, 250, 250).Mark("layout_promotional_asset_root");
        At(Shape.New<RectTransform>("Video", "", root), Align.MiddleLeft, 6, 0, 250, 250).Mark("layout_video_root");
        Shape.New<Image>("Emblem", "icon", root).Place(Align.UpperLeft, 14, -14).Size(72, 72).Mark("layout_event_emblem");
        var words = Stack(root, 2).Stretch(264, 0, 24, 14);
        var name = Row(words, 0);
        // Leaves room for the number of offers left and the remaining time.
        name.Padding = new(0, 326, 0, 0);
        Text("", "heading", name).Mark("layout_header_text");
        Text("", "body", words).In("gold+30").Mark("layout_marketing_text");
        Shape.New<RectTransform>("Rewards", "", root).Stretch(264, 18, 300, 112).Mark("layout_rewards");
        var frame = Frame(root, Facts(root, -18, -18));
        Buy(frame, root, Align.LowerRight, -18, 20, 270, 108);
        Banner(root, Align.UpperLeft, -14, 16, 250);
    }

    /// <summary>An offer that fills a popup: a large picture with a light, and one button.</summary>
    private static void OfferPopup(RectTransform root)
    {
        At(Shape.New<RectTransform>("Picture", "", root), Align.UpperCenter, 0, 0, 340, 330).Mark("layout_promotional_asset_root");
        At(Shape.New<RectTransform>("Video", "", root), Align.UpperCenter, 0, 0, 600, 330).Mark("layout_video_root");
        var frame = Frame(root, Facts(root, 0, -8, 480));
        var words = Stack(root, 4).Stretch(0, 350, 0, 326);
        words.ChildAlignment = Align.UpperCenter;
        Text("", "title.center", words).Mark("layout_header_text");
        Text("", "body.center", words).In("gold+30").Mark("layout_marketing_text");
        At(Shape.New<RectTransform>("Rewards", "", root), Align.LowerCenter, 0, 176, 860, 170).Mark("layout_rewards");
        Text("", "caption.center", root, Align.LowerCenter, 0, 132, 860, 36, Align.MiddleCenter).Mark("layout_explanatory_text");
        Buy(frame, root, Align.LowerCenter, 0, 0, 824, 124);
        Banner(root, Align.UpperLeft, 0, -10, 300);
    }

    /// <summary>An offer beside a stage, which shows its subject.</summary>
    private static void OfferStage(RectTransform root)
    {
        var column = Stack(root, 12).Stretch();
        column.ExpandWidth = false;
        var frame = Frame(root, Row(column, 10));
        var name = Text("", "display", column).Rim(5).Size(540, 110).Mark("layout_header_text");
        (name.Alignment, name.MinSize, name.MaxSize) = (Align.MiddleLeft, 48, name.FontSize);
        // The text has a dark outline, as gold would be lost in front of the stage's golden edge.
        Text("", "body", column).Rim(5).Mark("layout_marketing_text");
        Row(column, 14).Mark("layout_items");
        Buy(frame, column, Align.LowerLeft, 0, 0, 330, 108);
        frame.PurchaseButton.Flow();
        // Away from the goods a price alone does not say what the button does.
        var buy = Text("UI/ShopScreen_ConfirmationPopup_Buy", "heading", frame.PriceRow);
        buy.Transform.SiblingIndex = 0;
        frame.Words = [.. frame.Words, buy];
    }

    /// <summary>An offer among the posters of the home screen.</summary>
    private static void OfferPoster(RectTransform root, string rarity)
    {
        const float priceWidth = 190, secondLine = 16;
        var size = root.Rect.Size;
        var card = Poster("", "", null, rarity, root, Align.UpperLeft, 0, 0, size.X, size.Y).Stretch();
        var words = card.GetInChildren<TextLabel>(inactive: true);
        words[0].Mark("layout_header_text");
        words[1].Mark("layout_marketing_text");
        // The text needs two lines, as it stands beside the price.
        words[1].RectTransform.SizeDelta += new Vector2(-priceWidth, secondLine);
        words[0].RectTransform.AnchoredPosition += new Vector2(0, secondLine);
        var figure = card.GetInChildren<ParallaxingTransform>(inactive: true).First().Transform;
        At(Shape.New<RectTransform>("Picture", "", figure), Align.MiddleRight, -16, 40, size.Y * 0.6f, size.Y * 0.6f).Mark("layout_promotional_asset_root");
        var frame = root.SceneObject.Add<ComponentBasedOfferWidget>();
        (frame.IsPoster, frame.PurchaseButton) = (true, card);
        // The dot stands below those that show the number of posters.
        frame.GreendotContainer = At(Shape.New<RectTransform>("News", "", card), Align.UpperRight, -24, -64, 10, 10);
        ShowTime(frame, At(Row(card, 10), Align.UpperLeft, 12, -12, 300, 52));
        ShowPrice(frame, At(Shape.New<RectTransform>("Price", "", card), Align.LowerRight, -10, 4, priceWidth, 64));
    }

    /// <summary>Makes a row for facts at the upper right corner.</summary>
    private static HorizontalLayout Facts(RectTransform root, float x, float y, float width = 340)
    {
        var row = Row(At(Shape.New<RectTransform>("Facts", "", root), Align.UpperRight, x, y, width, 52), 10).Stretch();
        row.ChildAlignment = Align.MiddleRight;
        return row;
    }

    /// <param name="row">The row for the number of offers left and the remaining time.</param>
    private static ComponentBasedOfferWidget Frame(RectTransform root, HorizontalLayout row)
    {
        var frame = root.SceneObject.Add<ComponentBasedOfferWidget>();
        Row(row).Mark("layout_tooltip");
        Text("", "body", row).In("gold").Mark("layout_stock_text").Wrap = false;
        ShowTime(frame, row).Explain("UI/ShopScreen_Offer_Tooltip_Title", "UI/ShopScreen_Offer_Tooltip_Description");
        return frame;
    }

    private static HorizontalLayout ShowTime(ComponentBasedOfferWidget frame, HorizontalLayout row)
    {
        var time = Row(row, 10, "pill");
        time.Padding = new(14, 18, 6, 6);
        Sign("clock", "gold", time, 34);
        (frame.TimeLeftGroup, frame.TimeLeftText) = (time.SceneObject, Text("", "body", time));
        frame.TimeLeftText.Wrap = false;
        return time;
    }

    /// <summary>Adds the button for any kind of price.</summary>
    private static void Buy(ComponentBasedOfferWidget frame, EngineObject root, Align corner, float x, float y, float width, float height)
    {
        var button = frame.PurchaseButton = At(Shape.New<Button>("Buy", "button.info", root), corner, x, y, width, height).Feel();
        button.SceneObject.Add<Irrevocable>();
        ShowPrice(frame, button);
        frame.GreendotContainer = button.RectTransform;
        frame.AdsButton = Shape.New<Button>("Ad", "button.green", button).Feel();
        Sign("play", "text", frame.AdsButton, Align.MiddleCenter, 0, 2, 48);
        frame.AdsButton.SceneObject.SetActive(false);
    }

    private static void ShowPrice(ComponentBasedOfferWidget frame, EngineObject place)
    {
        var price = frame.PriceRow = Row(place, 8).Stretch(0, 6);
        price.ChildAlignment = Align.MiddleCenter;
        price.Mark("layout_price_group");
        var field = Row(price, 8, "pill.low");
        field.Padding = new(14, 18, 4, 4);
        Sign(RewardWidget.SignOf(ResourceType.gems), field, 42).Mark("layout_price_icon");
        frame.Price = Text("", "number", field).Mark("layout_price");
        var (free, sold) = (Centred(TermOf(KalnLocalization.Ui.ShopProductWidget_FreeCost)), Centred("UI/ShopProductWidget_Sold"));
        free.Mark("layout_price_free_group");
        sold.Mark("layout_sold_group");
        frame.Words = [free.GetInChildren<TextLabel>(inactive: true)[0], sold.GetInChildren<TextLabel>(inactive: true)[0]];

        RectTransform Centred(string term)
        {
            var words = Shape.New<RectTransform>(term, "", place).Stretch(12, 10, 12, 4);
            Text(term, "heading.center", words).Stretch();
            return words;
        }
    }

    private static void Banner(EngineObject root, Align corner, float x, float y, float width) =>
        At(Shape.New<RectTransform>("Banner", "", root), corner, x, y, width, 68).Mark("layout_banner_group", "layout_reward_banner_group");

    private static void RewardBanner(RectTransform place, string color)
    {
        var ribbon = Ribbon("", color, place, Align.MiddleCenter, 0, 0, 100, 68).Stretch();
        ribbon.GetInChildren<TextLabel>(inactive: true)[0].Stretch(40, 12, 40, 4).Mark("layout_banner_text");
    }

    // Parts of the shop

    /// <summary>The header of a part of the shop, with its name, an explanation and the remaining time.</summary>
    private static void ShopHeader(RectTransform place) => Text("", "body", Header(place)).Mark("pa_merchant_reset_timer_text");

    /// <summary>The header for an event with successive offers: it tells when the next one comes, or that there is none.</summary>
    private static void OffersHeader(RectTransform place)
    {
        var time = Header(place);
        Text("", "body", time).Mark("pa_next_offer_timer_text");
        Text("UI/ShopScreen_LastOffers", "body", time).Mark("pa_no_next_offer_timer_group");
    }

    /// <returns>The row beside the remaining time.</returns>
    private static HorizontalLayout Header(RectTransform place)
    {
        var row = Row(place).Stretch();
        Sign("store", "gold", row, 44).Mark("layout_header_icon");
        Text("", "heading", row).Grow().Mark("layout_header_text");
        Shape.New<RectTransform>("Tooltip", "", row).AsRow().Mark("layout_tooltip_locator");
        var time = Row(row, 10, "pill");
        time.Padding = new(14, 18, 6, 6);
        time.Mark("pa_timer_group");
        Sign("clock", "muted+20", time, 34);
        return time;
    }

    // Pictures

    /// <param name="thing">The name of the thing, such as "book/epic", see <see cref="ThingArt"/>.</param>
    private static void ThingInLight(RectTransform place, string thing)
    {
        var (name, rarity) = thing.Split('/') is [var first, var second, ..] ? (first, second) : (thing, "legendary");
        Light($"{rarity}/70", place, Align.MiddleCenter, 0, 0, 100, 100).Stretch(-40, -40, -40, -40);
        Picture(ThingArt.Get(name, rarity, 512), place, Align.MiddleCenter, 0, 0, 100, 100).Stretch(14, 14, 14, 14).KeepAspect = true;
    }

    private static void HeroInLight(RectTransform place, string unitId)
    {
        Light("legendary/70", place, Align.MiddleCenter, 0, 0, 100, 100).Stretch(-40, -40, -40, -40);
        Picture(RewardWidget.PictureOf(unitId), place, Align.MiddleCenter, 0, 0, 100, 100).Stretch().KeepAspect = true;
    }
}
