/*
 * Shows the machines of an event as a row of cards, with the selected machine's two abilities
 * below and a button that begins with it. Build creates the widgets and has to run before Show,
 * which refills them from the player's progression. A tap on another card only stores the machine
 * in Chosen and calls the callback given to Build, so the owner has to call Show again before
 * highlight and abilities follow. The begin button hands Chosen to the confirmation command, which
 * refreshes the menus once the machine was selected.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The machines of the event side by side. For the selected one the abilities are shown, and the gold button begins with it.</summary>
public sealed class MachinesOfWarEventStartView : Screen, IShowable
{
    /// <summary>
    /// The width decides how much of a fourth card can be seen: with the padding of 7, a narrow one
    /// begins at 7 + 3 × (298 + 14) = 943, while a wide one would begin only at 7 + 3 × (330 + 14)
    /// = 1039.
    /// </summary>
    private const float CardWidth = 330, NarrowCardWidth = 298, Gap = 14;
    /// <summary>
    /// The largest number of machines that still gets wide cards: three are shown wide, four
    /// narrow.
    /// </summary>
    private const int Fitting = 3;

    private Action _onChosen = null!;
    private ScrollRect _machines = null!;
    /// <summary>
    /// Both lists put their cards into the same row. There are two because a card lays out its
    /// parts once, from the size it has when built; each Show fills just one of them.
    /// </summary>
    private WidgetList<MachineOfWarCard> _cards = null!, _narrowCards = null!;
    /// <summary>
    /// Index 0 holds the primary ability, index 1 the secondary one.
    /// </summary>
    private readonly MachineOfWarAbilityLine[] _abilities = new MachineOfWarAbilityLine[2];

    private IMachinesOfWarEventProgression Event => Menus.Player.MachinesOfWarEventProgression;

    /// <summary>The selected machine; null without machines.</summary>
    public IUnitModel? Chosen { get; private set; }

    /// <param name="onChosen">Called when another machine was selected, or when one was chosen for the event.</param>
    public void Build(IWidgetOwner owner, Action onChosen, float cardHeight)
    {
        _onChosen = onChosen;
        var stack = this.AsStack(12);
        Text("UI/MoW_Event_Choose", "body", stack).Wrap = true;
        // The extra 14 is the row's padding of 7 above and 7 below the cards.
        var scroll = _machines = Shape.New<ScrollRect>("Machines", "", stack).Size(0, cardHeight + 14);
        scroll.Vertical = false;
        var row = Row(scroll, Gap);
        // The highlight of a selected card reaches 7 beyond its edges, so less padding would let
        // the scroll area cut it off.
        row.Padding = new(7, 7, 7, 7);
        scroll.Content = row.RectTransform;
        (row.RectTransform.AnchorMin, row.RectTransform.AnchorMax, row.RectTransform.Pivot, row.RectTransform.SizeDelta) = (default, new(0, 1), new(0, 0.5f), default);
        // The anchors stretch the row only in height and its own width starts at zero, so the
        // width has to come from the cards for the row to scroll.
        row.SceneObject.Add<FitContent>().Width = true;
        (_cards, _narrowCards) = (new(owner, row, CardWidth, cardHeight), new(owner, row, NarrowCardWidth, cardHeight));
        for (var i = 0; i < _abilities.Length; i++) _abilities[i] = MachineOfWarAbilityLine.Create(stack, Menus);
        Act("UI/MoW_Event_Begin", "button.primary", stack, Begin, "flag").Main().Breathe(0.012f);
    }

    public void Show()
    {
        SceneObject.SetActive(true);
        var units = Menus.Player.UnitProgression;
        // Keeps the first track of each machine, so that one configured twice gets one card: a, b,
        // a becomes a, b.
        var (tracks, updated) = (Event.GetSelectableUnits().DistinctBy(track => track.unitId).ToList(), Event.GetUpdatedUnits());
        // Reads the full list again because the duplicates are already gone from tracks. A group
        // counts as soon as it has a second entry, and is logged once per machine at each Show.
        foreach (var twins in Event.GetSelectableUnits().GroupBy(track => track.unitId).Where(it => it.Skip(1).Any())) KalnViewLogger.Log($"Same mow was configured multiple times {twins.Key}", LogTopic.MachinesOfWar, LogLevel.Error);
        // The selection survives as long as its machine is still offered. Otherwise, as at the
        // first Show, the first machine is taken, or null when there is none. The callback is not
        // called for this, so read Chosen after Show.
        if (!tracks.Any(track => track.unitId == Chosen?.Id)) Chosen = tracks.FirstOrDefault() is { unitId: { } first } ? units.GetUnit(first) : null;
        // When not all cards fit they are narrower, so that one is half visible and shows that the row can be scrolled.
        var cards = tracks.Count > Fitting ? _narrowCards : _cards;
        foreach (var track in tracks)
        {
            var machine = units.GetUnit(track.unitId!);
            // A track marked as new counts as new only while the player lacks the machine.
            var (isNewMachineOfWar, isUpdatedMachineOfWar) = (track.@new && machine.IsLocked(), updated.Contains(machine.Id));
            // The card gets finished values and does not look at the progression itself, so later
            // changes are seen only after another Show.
            cards.Add().Show(new(
                machine, machine.Id == Chosen?.Id, isNewMachineOfWar, isUpdatedMachineOfWar, Event.GetCompletedTiers(machine.Id), Event.GetTotalTiersForUnit(machine.Id),
                Event.GetAvailableUnits(machine.Id, null).Count,
                MachinesOfWarCommandHelper.GetUnitUnlockCostsAndCurrentResources(machine, Menus.Player.resourceProgression)), Choose);
        }
        if (Chosen is not { } chosen) return;
        _abilities[0].Show(chosen, chosen.GetPrimaryAbility());
        _abilities[1].Show(chosen, chosen.GetSecondaryAbility());
    }

    /// <summary>
    /// Changes no card by itself. The next Show finds no track for the empty selection and
    /// therefore takes the first machine.
    /// </summary>
    public void BeginWithFirst()
    {
        Chosen = null;
        _machines.Content.AnchoredPosition = default;
    }

    /// <summary>A second tap on the selected card shows the machine's rewards.</summary>
    private void Choose(IUnitModel machine, SceneObject card)
    {
        // Compares ids, not objects. Show selects the first machine by itself, so on that card
        // even the player's first tap opens the tooltip.
        if (machine.Id == Chosen?.Id)
        {
            Menus.TooltipManager?.ShowTitleDescription(card, ArrowPosition.Up, (title, text) =>
            {
                title.Show("UI/MoW_Event_Start_Screen_EventProgress_Tooltip_Title");
                // The text depends on the machine: with IsV2 the term ends in
                // "EventProgress_v2_Tooltip_Description", otherwise in
                // "EventProgress_Tooltip_Description".
                text.Show($"UI/MoW_Event_Start_Screen_EventProgress_{(Event.IsV2(machine.Id) ? "v2_" : "")}Tooltip_Description");
            });
            return;
        }
        // Has to be set before the callback, since a Show called from there reads it.
        Chosen = machine;
        _onChosen();
    }

    private void Begin()
    {
        // Without a machine the button does nothing. The refresh runs only after the selection
        // succeeded, not when the player cancels.
        if (Chosen is { } machine) Menus.MachinesOfWarConfirmation.Execute(machine, Menus.Refresh);
    }
}

/// <summary>The card of a machine that can be selected.</summary>
public sealed class MachineOfWarCard : PoolableWidget
{
    /// <param name="UnlockProgress">The machine's shards and those needed to unlock it; no costs when the player has the machine.</param>
    public sealed record ViewData(
        IUnitModel Machine, bool IsSelected, bool IsNew, bool IsUpdated, List<bool> CompletedTiers, int TotalAmountOfTiers, int NumberOfEligibleUnits,
        (ResourceAmount? Costs, int Current) UnlockProgress);

    private const float PartSize = 54;

    private Image _picture = null!, _selection = null!;
    private TextLabel _name = null!, _below = null!;
    private SceneObject _new = null!, _updated = null!, _owned = null!;
    private RectProgressBar _parts = null!;
    private IndividualSegmentedProgress _tiers = null!;
    private IUnitModel _machine = null!;
    private Action<IUnitModel, SceneObject> _onTapped = null!;

    /// <summary>
    /// Cards are reused for other machines, so each part is switched on or off explicitly; a part
    /// set only in one case would keep the state of the card's previous machine.
    /// </summary>
    public void Show(ViewData data, Action<IUnitModel, SceneObject> onTapped)
    {
        (_machine, _onTapped) = (data.Machine, onTapped);
        this.Style(data.IsSelected ? "tile.legendary" : "tile.rare");
        _selection.SceneObject.SetActive(data.IsSelected);
        _picture.Sprite = RewardWidget.PictureOf(data.Machine.Id);
        _name.Say(KalnLocalization.Units.UnitNameTerm(data.Machine.Id));
        var completed = data.CompletedTiers.Count(isCompleted => isCompleted);
        // With 2 of 5 tiers completed the line tells 2 and 5. As long as none is completed, it
        // tells how many heroes fit instead.
        if (completed > 0) _below.Say("UI/MoW_Event_TiersCompleted", ("AMOUNT", completed), ("TOTAL", data.TotalAmountOfTiers));
        else _below.Say("UI/MoW_Event_HeroesFit", ("AMOUNT", data.NumberOfEligibleUnits));
        _tiers.SceneObject.SetActive(data.TotalAmountOfTiers > 0);
        _tiers.Show(data.TotalAmountOfTiers, data.CompletedTiers);
        _below.In(data.IsSelected ? "legendary+45" : "rare+45");
        _new.SetActive(data.IsNew);
        // Both ribbons sit at the same place, so a machine that is new and updated shows only the
        // first.
        _updated.SetActive(data.IsUpdated && !data.IsNew);
        // The tick shares its corner with the shard bar. They don't collide, because the costs are
        // null for a machine that the player has.
        _owned.SetActive(!data.Machine.IsLocked());
        // The label for a new or changed machine takes the place of the shards.
        _parts.SceneObject.SetActive(data is { UnlockProgress.Costs: not null, IsNew: false, IsUpdated: false });
        if (data.UnlockProgress.Costs is not { } costs) return;
        // The cost sets the bar's goal and the shards held its value, so 15 shards at a cost of 40
        // show as 15 of 40.
        _parts.Init(costs.Amount, updateText: true);
        _parts.ImmediatelySetValue(data.UnlockProgress.Current);
    }

    protected override void Build()
    {
        SceneObject.Add<Image>();
        // Read once, so the list must have set the card's size by now. The name, for example,
        // becomes 300 wide on a wide card and 268 on a narrow one.
        var size = RectTransform.SizeDelta;
        _picture = Picture(null, this, Align.UpperRight, -4, -4, size.Y * 0.78f, size.Y * 0.78f);
        Shade("down", "ink/85", this, 5, 5, 5, size.Y * 0.3f);
        _name = Text("", "heading", this, Align.LowerLeft, 20, 54, size.X - 30, 50).Rim();
        _below = Text("", "caption", this, Align.LowerLeft, 20, 22, size.X - 30, 36).Rim();
        _tiers = At(Shape.New<RectTransform>("Tiers", "", this), Align.LowerLeft, 20, 12, size.X - 40, 10).SceneObject.Add<IndividualSegmentedProgress>();
        _new = Ribbon("UI/MoW_Event_NewMachineMarker", "green", this, Align.UpperLeft, 6, -60, 130, 44).SceneObject;
        _updated = Ribbon("UI/MoW_Event_UpdatedMachineMarker", "own", this, Align.UpperLeft, 6, -60, 170, 44).SceneObject;
        _owned = Tick(this, Align.UpperLeft, 12, -12).SceneObject;
        _parts = RectProgressBar.Create(this, Align.UpperLeft, 26, -16, 150, 42, "bar.fill").NameAtRest("UI/Sign_MachineShards");
        _parts.Text.Stretch(24, 0, 0, 0);
        Picture(ThingArt.Get("shards", "rare"), _parts, Align.MiddleLeft, -18, 0, PartSize, PartSize);
        // Lies over the whole card, so it must not catch taps, or the card below would no longer
        // get them.
        _selection = Shape.New<Image>("Chosen", "frame.highlight", this).Stretch(-7, -7, -7, -7);
        _selection.RaycastTarget = false;
        // Reads the fields at the tap and not now, so a reused card reports the machine of its
        // last Show.
        this.Tap(() => _onTapped(_machine, SceneObject));
    }
}

/// <summary>An ability of a machine in one line. A tap shows its details.</summary>
public sealed class MachineOfWarAbilityLine : Behaviour
{
    private const float IconSize = 92;

    private Image _sign = null!;
    private Localize _name = null!, _description = null!;
    private TextLabel _level = null!;
    private IUnitModel _machine = null!;
    private KalnMeta.UnitAbility _ability;

    public static MachineOfWarAbilityLine Create(EngineObject parent, MenuSystems menus)
    {
        var row = Row(parent, 20, "line");
        var it = row.SceneObject.Add<MachineOfWarAbilityLine>();
        it._sign = Sign("help", "white", row, IconSize);
        it._level = Text("", "number.center", Panel("plate", it._sign, Align.LowerRight, 8, -8, 46, 42), Align.MiddleCenter, 0, 0, 42, 32, Align.MiddleCenter);
        var words = Stack(row, 2).Grow();
        it._name = Text("", "body", words).SceneObject.Add<Localize>();
        var description = Text("", "caption", words);
        (description.Wrap, it._description) = (true, description.SceneObject.Add<Localize>());
        // The popup gets what the last Show stored. Create stores neither machine nor ability, so
        // Show has to come before the first tap.
        row.Tap(() => menus.viewCommandExecutor.ShowAbilityPopup(it._machine, it._ability, overrideAbilityConfigLevel: true));
        return it;
    }

    /// <summary>For a machine that the player does not have, the ability is shown at its first level.</summary>
    public void Show(IUnitModel machine, KalnMeta.UnitAbility ability)
    {
        // An ability without an id hides the line; the next one with an id brings it back.
        SceneObject.SetActive(ability.Id != null);
        if (ability.Id is not { } id) return;
        // Happens before the ability is stored, so the popup behind the tap shows the first level
        // too, and not only the number on this line.
        if (machine.IsLocked()) (ability.IsLocked, ability.Level) = (false, new(1));
        (_machine, _ability) = (machine, ability);
        _sign.Sprite = KalnVisuals.AbilitySprite(id, ability.IsActive);
        _level.Text = $"{ability.Level.GetValue()}";
        KalnLocalization.Tooltips.AbilityFirstLevel(_name, _description, id, machine.GetAbilityConfig(id), machine.Id);
    }
}
