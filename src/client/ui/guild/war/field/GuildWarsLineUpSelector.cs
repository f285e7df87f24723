/*
 * Edits the defenders of a line-up on a working copy. Show(slot) takes a new GuildWarsDefence for
 * the player's part; taps, Clear and the two fill buttons change that object and then call
 * Refresh. Nothing is handed to the war until SaveChanges, which runs from the save button or,
 * after a question, when the page is hidden with open changes. Meanwhile the page listens to the
 * war's state and leaves by itself once the part is lost. _isLeaving ties this together: Show()
 * clears it, and a forced exit sets it first, so that no question about saving follows.
 */
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<GuildWarsLineUpSelector> guildWarsLineUpSelector => field ??= Create<GuildWarsLineUpSelector>();
}

/// <summary>Lets the player choose the defenders of a line-up. Changes have to be saved; leaving without that asks for confirmation.</summary>
public sealed class GuildWarsLineUpSelector : PageScreen, IGuildWarsStateChangedListener
{
    /// <summary>
    /// ListHeight is for a narrow window. In a wide one OnLateFrame derives the list's height from
    /// the page and subtracts Around.
    /// </summary>
    private const float CardWidth = 186, ListHeight = 840, Around = 250, SaveHeight = 116;

    /// <summary>
    /// Holds all line-ups of the player's part, not just the shown one. It is null before the first
    /// Show(slot), and after one that found no part.
    /// </summary>
    private GuildWarsDefence? _defence;
    private PageStage _stage = null!;
    private int _slot;
    private bool _isLeaving;
    private Fact _power = null!, _rarity = null!, _places = null!;
    private MachineOfWarStartButton _save = null!;
    private UI_Tabs _tabs = null!;
    private RectTransform _scroll = null!;
    private WidgetList<WrappedHeroWidget> _cards = null!, _others = null!;
    private SceneObject _othersHead = null!, _noMachines = null!;
    private Button _fill = null!, _fillOthers = null!;

    protected override string Title => "UI/GuildWars_GameModeButton_Title";
    protected internal override KalnTabType Tab => KalnTabType.Battle;

    private bool AreMachines => _tabs.CurrentTab == 1;
    private SharedGuildWarsStateFetcher Wars => Menus.Player.GuildWarsSharedStateFetcher;

    protected override bool CanStillOpen => _defence is { IsThere: true };

    /// <param name="slot">The index of the line-up, from 0.</param>
    public void Show(int slot)
    {
        // The field is replaced even when the result is null, so an older working copy is gone
        // after this line. Without a part the page does not open.
        if ((_defence = GuildWarsDefence.Of(Menus.Player)) == null) return;
        _slot = slot;
        _tabs.SetActiveTab(0);
        _scroll.Get<ScrollRect>()!.ScrollToTop();
        Show();
    }

    public override void Show()
    {
        _isLeaving = false;
        // Taking the listener off first keeps a repeated Show from adding it twice.
        Wars.Listen(this, false);
        Wars.Listen(this, true);
        base.Show();
    }

    protected internal override void PlayAmbience(SoundPlayer sounds) => sounds.OnGuildWarsScreen(GuildWarsScreen.Ambience);

    public override void HandleOnBackButtonPressed() => GoBack();

    /// <summary>Leaves the page when a leader has moved the player to another zone or the war has begun.</summary>
    public void HandleOnGuildWarsStateChanged()
    {
        // The pattern returns in two cases: there is no working copy, or its part is still there.
        // What remains is a part that was lost while the page is open.
        if (IsHidden() || _isLeaving || _defence is not { IsThere: false }) return;
        // Set before a popup appears, since it may stay open for a while and further state changes
        // must not start a second exit.
        _isLeaving = true;
        // Without a preparation phase or a zone there is no place left to tell about. Otherwise
        // the player still has one, just not this one, and the message below names its zone.
        if (Wars.GetSharedGuildWarsState().State is not IGuildWarPreparationPhaseProgression preparation || preparation.GetMyWarZone() is not var (zone, _, _))
        {
            // The changes can't be saved any more.
            if (_defence.HasChanged && Menus.Player.guildProgression.IsInGuild()) ViewCommandExecutor.ShowSimpleMessagePopup(GuildWarsCommandHelper.TooLateTerm, GoBack);
            else GoBack();
            return;
        }
        GuildWarsCommandHelper.TellSentElsewhere(ViewCommandExecutor, preparation.GetWarZoneConfig(zone.warZoneType ?? default)?.visualId ?? "", GoBack);
    }

    protected override void HideInternal()
    {
        Wars.Listen(this, false);
        base.HideInternal();
        // The local variable holds on to this working copy, because the popup may be answered
        // after another Show(slot) has replaced the field.
        if (!_isLeaving && _defence is { HasChanged: true, IsThere: true } defence)
            GuildWarsCommandHelper.Ask(
                ViewCommandExecutor, Menus.Player.GuildWarPreparationPhaseProgression, "UI/GuildWars_GenericMessagePopup_Message", ("UI/GuildWars_GenericMessagePopup_Confirm", () =>
                {
                    // While the popup was open, the player may have lost the part of the zone that these line-ups defend.
                    if (defence.IsThere) defence.SaveChanges();
                }), ("UI/GuildWars_GenericMessagePopup_Cancel", null));
        // State changes that arrive after hiding are ignored until the next Show().
        _isLeaving = true;
    }

    protected override PageStage BuildStage() => _stage = PageStage.Hall(Head);

    protected override void Build()
    {
        var top = Stack(Head, 10);
        var facts = Row(top, 10);
        _power = Fact.Create("power", "gold", facts).NameAtRest("UI/HeroDetailsScreen_Power_Tooltip_Title", "UI/HeroDetailsScreen_Power_Tooltip_Description");
        _rarity = Fact.Create("balance", "violet+30", facts).Explain("UI/GuildWars_Cap_Title", "UI/GuildWars_Cap_Text");
        _places = Fact.Create("people", "own+35", facts).NameAtRest("UI/GuildWars_LineUp_Heroes");
        Text("UI/GuildWars_LineUp_Once", "body", top).Rim();

        // The negative margins let the sheet reach beyond the body. Ignore keeps the layout from
        // giving it a row of its own, and as a raycast target it catches the taps that miss a
        // control.
        var ground = Shape.New<Image>("Ground", "sheet", Body).Stretch(-PageLayout.Edge - 12, -PageLayout.Edge - 12, -PageLayout.Edge - 12, -16);
        (ground.SceneObject.Add<LayoutElement>().Ignore, ground.RaycastTarget) = (true, true);
        _tabs = UI_Tabs.Create(Body, _ =>
        {
            // Show(slot) resets the tab before it opens the page, and a hidden page must not
            // redraw for that.
            if (!IsHidden()) Refresh();
        }, "UI/GuildWars_LineUp_Heroes", "UI/GuildWars_LineUp_Machine");
        var list = Scroll(Body, 700, 14);
        // Scroll returns the content. Its parent carries the ScrollRect, which Show(slot) moves to
        // the top and OnLateFrame sizes.
        _scroll = (RectTransform)list.RectTransform.Parent!;
        _noMachines = Text("UI/DeploymentHud_NoMachinesOfWar", "body.center", list).In("muted+30").SceneObject;
        _cards = new(this, Grid(list, CardWidth, 14), CardWidth, CardWidth * WrappedHeroWidget.Shape);
        _othersHead = Text("UI/GuildWars_LineUp_Elsewhere", "heading", list).SceneObject;
        _others = new(this, Grid(list, CardWidth, 14), CardWidth, CardWidth * WrappedHeroWidget.Shape);
        var buttons = Row(Body, 14);
        Act("UI/GuildWars_LineUp_Clear", "button", buttons, ClearSelection, "trash").SceneObject.Add<AsksAgain>().Term = "UI/DeploymentHud_RemoveAll_Again";
        _fill = Act("UI/GuildWars_LineUp_Fill", "button.info", buttons, FillUp, "people").NameAtRest("UI/GuildWars_LineUp_Fill", "UI/GuildWars_LineUp_Fill_Text");
        _fillOthers = Act("UI/GuildWars_LineUp_FillOthers", "button.info", buttons, FillOthers, "people").NameAtRest("UI/GuildWars_LineUp_FillOthers", "UI/GuildWars_LineUp_FillOthers_Text");
        var save = Shape.New<Button>("UI/GuildWars_GenericMessagePopup_Confirm", "button.turquoise", buttons).Size(0, SaveHeight).Grow();
        save.Clicked.Add(() =>
        {
            // SaveChanges clears HasChanged, so hiding the page afterwards does not ask about
            // saving.
            if (_defence!.HasChanged) _defence.SaveChanges();
            GoBack();
        });
        Text("UI/GuildWars_GenericMessagePopup_Confirm", "heading.center", save, Align.MiddleCenter, 0, 18, 360, 54, Align.MiddleCenter).In("white");
        _save = MachineOfWarStartButton.On(save, At(Shape.New<Localize>("Chosen", "caption.center", save), Align.LowerCenter, 0, 14, 360, 34));
    }

    protected override void Fill()
    {
        if (_defence is not { } defence) return;
        // Guards are left out: a line-up of 2 heroes and 3 guards counts as 2.
        var heroes = defence.GetHeroes(_slot);
        TitleLabel!.Say("UI/GuildWars_LineUp", ("NUMBER", Numbers.Write(_slot + 1)));
        _power.Say(false, Numbers.Write(defence.GetPower(_slot)));
        _rarity.Say(false, text => KalnLocalization.GuildWars.GuildWars_Deploy_Rarity(text, defence.GetRarityCap(_slot)));
        _places.Say(heroes.Count == GuildWarsDefence.Places, text => KalnLocalization.Ui.ProgressBar(text, heroes.Count, GuildWarsDefence.Places, numberFormat: false));
        // With all 5 places taken by heroes, and free heroes for a line-up that has only guards,
        // the button for the others replaces the one for this line-up. With 4 heroes, or with
        // nobody left for the others, the first button stays.
        var leadsOn = heroes.Count == GuildWarsDefence.Places && defence.CanFillOthers(_slot);
        _fill.SceneObject.SetActive(!leadsOn);
        _fillOthers.SceneObject.SetActive(leadsOn);
        // Needed on the heroes' tab too, because the mark on the machines' tab depends on them.
        var machines = defence.GetAllUnitsForSelection(_slot, machines: true);
        _save.Show(heroes.Count, 0, GuildWarsDefence.Places, defence.GetLocalMachineOfWarLineUp(_slot) != null);
        // The button only saves the line-up, so that it shows the number of chosen heroes instead of the costs of a battle.
        _save.continueButtonBottomLocalize.Show("UI/GuildWars_LineUp_Chosen", ("CURRENT", heroes.Count), ("NEEDED", GuildWarsDefence.Places));
        // The styles of the button have different widths, which the layout replaces.
        _save.ColoredButton.Size(0, SaveHeight).Grow();
        _tabs.Mark(1, defence.GetLocalMachineOfWarLineUp(_slot) == null && machines.Exists(machine => machine.IsAvailable));
        _noMachines.SetActive(AreMachines && machines.Count == 0);
        var isAnyElsewhere = false;
        // The candidates come sorted by availability and then by capped power, and adding them in
        // turn keeps that order in both grids. Units chosen in this line-up count as available, so
        // they stay in the first grid.
        foreach (var candidate in AreMachines ? machines : defence.GetAllUnitsForSelection(_slot, machines: false))
        {
            var id = candidate.Unit.UnitModel.Id;
            var card = (candidate.IsAvailable ? _cards : _others).Add();
            isAnyElsewhere |= !candidate.IsAvailable;
            card.SceneObject.Name = $"Hero_{id}";
            // Compared by id, because each request for the candidates wraps the units anew.
            var isChosen = AreMachines ? defence.GetLocalMachineOfWarLineUp(_slot)?.UnitModel.Id == id : heroes.Any(hero => hero.UnitModel.Id == id);
            // The card gets the unit with its full power, and a marker if the line-up caps it. The
            // order of the cards and the total power go by the capped unit.
            card.Show(new WrappedHeroWidgetData
            {
                unitModel = candidate.Uncapped, IsAvailable = candidate.IsAvailable, ShowGuildWarsMarker = candidate.IsCapped,
                IsSelectionVisible = isChosen, ShowDebugInfo = Menus.Settings.IsCheatModeEnabled(), onHeroTapped = (_, _, widget) => OnTapped(candidate, widget),
            });
            card.SetRemoveMarkerVisibility(isChosen);
        }
        _othersHead.SetActive(isAnyElsewhere);
        // The strongest heroes stand in front, and guards behind them.
        _stage.Show([.. defence.GetLocalLineUp(_slot).OrderBy(unit => unit.IsNpc).ThenByDescending(unit => unit.Power).Select(unit => (unit.UnitModel.Id, false))]);
    }

    public void ClearSelection()
    {
        // This takes out the machine of war as well, whichever tab is open.
        _defence?.Clear(_slot);
        Refresh();
    }

    protected override void OnLateFrame()
    {
        // Measured in every late frame, so that the list follows a resized window. The size is
        // written only when it differs, which spares the layout needless work.
        var height = PageLayout.IsWide ? RectTransform.Rect.Height - PageLayout.Above - 3 * PageLayout.Edge - Around : ListHeight;
        if (_scroll.Get<LayoutElement>()?.PreferredHeight != height) _scroll.Size(0, height);
        base.OnLateFrame();
    }

    private void OnTapped(GuildWarsDefence.Candidate candidate, WrappedHeroWidget card)
    {
        // Toggle refuses for two reasons. An available unit can only have failed for lack of room;
        // any other already defends elsewhere.
        if (_defence!.Toggle(_slot, candidate)) Refresh();
        else FlyoutManager.ShowGenericMessage(candidate.IsAvailable ? "UI/GuildWars_LineUp_Full" : TermOf(KalnLocalization.GuildWars.Deploy_Flyout_UnavailableHero), card.SceneObject);
    }

    private void FillUp()
    {
        // False means that not one hero was added: with 3 of 5 places taken nobody was free, with
        // 5 there was no room.
        if (_defence!.FillUp(_slot)) Refresh();
        else FlyoutManager.ShowGenericMessage(_defence.GetHeroes(_slot).Count < GuildWarsDefence.Places ? "UI/GuildWars_LineUp_NobodyFree" : "UI/GuildWars_LineUp_Full", _fill.SceneObject);
    }

    private void FillOthers()
    {
        // This changes line-ups that the page does not show. They belong to the same working copy,
        // so one save covers them too.
        _defence!.FillOthers(_slot);
        FlyoutManager.ShowGenericMessage("UI/GuildWars_LineUp_OthersFilled", _fillOthers.SceneObject);
        Refresh();
    }

    private void GoBack() => Menus.navigation.LeadBack(() =>
    {
        // The pattern does not match null, so a player without a zone, or without a war, takes the
        // other branch.
        if (Menus.Player.GuildWarsSharedStateFetcher.GetSharedGuildWarsState().State?.GetMyWarZone() is var (_, part, index)) Menus.guildWarsWarZoneView.Get()!.Show(FrontLineAffiliation.Friendly, index, part);
        else ViewCommandExecutor.ToGuildWars(true);
    });
}
