using Engine;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The entry of the portal in the shop, with what can be summoned.</summary>
public sealed class PortalEntryWidget : PoolableWidget
{
    private const float Picture = 150;

    private TextLabel _mercy = null!, _tokens = null!;
    private Button _go = null!;

    /// <summary>The only summon that the player can pay for; null when there is a choice or none can be paid.</summary>
    private string? OnlySummon
    {
        get
        {
            var products = Player.productsProgression;
            var affordable = products.GetAllNonEventSummoningPortalIds().FindAll(it => products.CanAffordSummoningPortal(it) == SummoningPortalAffordability.Affordable);
            return affordable is [var portal] && !HasExtra && Player.ImprovementCalculator.GetForSpecialSummoningPortal1().amount == 0 ? portal : null;
        }
    }

    private bool HasExtra => Player.ImprovementCalculator.GetForSummoningReward().amount > 0;

    public void Show()
    {
        var (products, tokens) = (Player.productsProgression, Player.resourceProgression.GetResourceAmount(ResourceType.summoningToken));
        if (HasExtra) _mercy.Say("UI/Portal_ExtraReady");
        else if (products.GetAllNonEventSummoningPortalIds() is not [var portal, ..] || !new ShowDropChancesPopupCommand(Menus).SayWhenAHeroIsCertain(_mercy, portal))
            _mercy.Say("Products/summoningPortal1_shopDecoration");
        _tokens.Say("UI/Portal_Tokens", ("AMOUNT", Numbers.Write(tokens)));
        // The text tells whether the button summons at once or opens the portal.
        _go.GetInChildren<TextLabel>(inactive: true)[0].Say(OnlySummon != null ? "UI/Portal_Title" : "UI/Portal_Enter");
    }

    protected override void Build()
    {
        var row = this.AsRow(22, "line.gold").Tap(HandleOnTapped);
        Thing("block", "epic", row, Align.MiddleCenter, 0, 0, Picture).Flow();
        var words = Stack(row, 4).Grow();
        // A tap on the rest of the row always opens the portal.
        var title = Row(words, 10);
        Text("UI/ShopScreen_Categories_Title_SummoningPortal", "heading", title);
        Sign("right", "gold", title, 34);
        _mercy = Text("", "body", words).In("gold+30");
        _tokens = Text("", "caption", words).In("muted+30");
        _go = Act("UI/Portal_Title", "button.info", row, HandleOnSummonTapped);
        // The number is the same as on the shop's tab, which includes summons at the portals of events.
        ImprovementWidget.SetUp(_go, () => Player.ImprovementCalculator.GetForSummoningPortal1().Combine(Player.ImprovementCalculator.GetForSummoningPortal10())
            .Combine(Player.ImprovementCalculator.GetForSpecialSummoningPortal1()).Combine(Player.ImprovementCalculator.GetForSpecialSummoningPortal10()).Combine(Player.ImprovementCalculator.GetForSummoningReward()));
    }

    /// <summary>Summons at once when there is only one possibility, otherwise opens the portal.</summary>
    private void HandleOnSummonTapped()
    {
        if (OnlySummon is { } portal) ViewCommandExecutor.OpenSummoningPortal(portal);
        else HandleOnTapped();
    }

    private void HandleOnTapped() => ViewCommandExecutor.ToStoreTab(SummoningPortalScreen.DisplayLocation);
}
