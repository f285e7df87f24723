/*
 * Asks the player to confirm choosing a machine or ending a run, and carries the choice out. The
 * command below turns each case into a ViewData, and the popup draws it and calls its delegates
 * when buttons are tapped. One popup serves all cases, so each Show replaces the data of the one
 * before. Choosing a machine goes on after the popup: a loading popup waits for the result, which
 * may come in time, too late or not at all.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// The popup itself, while the property below is the command that fills it. Both are created at
    /// first use and then kept, so state in them outlives a single question.
    /// </summary>
    public IMenu<MachinesOfWarEvent_StartConfirmationPopup> machinesOfWarConfirmation => field ??= Create<MachinesOfWarEvent_StartConfirmationPopup>();
    internal ShowMachinesOfWarStartConfirmationPopupCommand MachinesOfWarConfirmation => field ??= new(this);
}

/// <summary>Asks for confirmation before steps of a machines of war event that can't be undone, and tells that a run is over. The machine stands above the text.</summary>
public sealed class MachinesOfWarEvent_StartConfirmationPopup : PanelPopup
{
    /// <param name="SelectedUnitId">The id of the machine.</param>
    /// <param name="OnConfirmButtonTapped">Called with the button. The popup stays open until the caller closes it.</param>
    /// <param name="Disclaimer">A term for a warning below the description.</param>
    /// <param name="AmountOfEligibleCharactersToBring">The number of heroes that can take part; null when it does not matter.</param>
    /// <param name="ShowCancelButton">Whether there is a button to cancel. Otherwise the player can only confirm.</param>
    public sealed record ViewData(
        string SelectedUnitId, string Title, KalnLocalization.LocalizeCallback Description, string ConfirmButton, Action<SceneObject> OnConfirmButtonTapped, string? SubTitle = null,
        string? Disclaimer = null, ButtonStyle ConfirmButtonStyle = ButtonStyle.Normal, int? AmountOfEligibleCharactersToBring = null, Action<SceneObject>? OnRestrictionButtonTapped = null,
        bool ShowCancelButton = true);

    private const float PictureSize = 380;

    private Image _machine = null!;
    private TextLabel _title = null!, _subTitle = null!, _disclaimer = null!;
    private Localize _description = null!;
    private SceneObject _heroRow = null!, _cancel = null!;
    private CampaignRestrictionsButton _heroes = null!;
    private Button _confirm = null!;
    /// <summary>
    /// The button handlers are made once in Build and read this at the tap, so they act on the
    /// latest Show.
    /// </summary>
    private ViewData _viewData = null!;

    /// <summary>
    /// The button has to exist for each case, because Show switches it on and off.
    /// </summary>
    protected override bool HasCloseButton => true;

    /// <summary>
    /// May be called while the popup is open: the notice about a changed machine is replaced in
    /// this way by the actual question, without hiding in between.
    /// </summary>
    public void Show(ViewData viewData)
    {
        _viewData = viewData;
        _machine.Sprite = PortraitArt.Get(UnitArt.Look(viewData.SelectedUnitId), 512, clear: true);
        _title.Say(viewData.Title);
        // A missing subtitle hides the label and also empties it, so nothing remains from the
        // previous question.
        _subTitle.SceneObject.SetActive(viewData.SubTitle != null);
        _subTitle.Say(viewData.SubTitle ?? "");
        // The caller fills the text itself, because some descriptions need values, such as the
        // number of heroes needed.
        viewData.Description(_description);
        _disclaimer.SceneObject.SetActive(viewData.Disclaimer != null);
        _disclaimer.Say(viewData.Disclaimer ?? "");
        _heroRow.SetActive(viewData.AmountOfEligibleCharactersToBring != null);
        _heroes.Show(new(viewData.AmountOfEligibleCharactersToBring, null));
        _confirm.Style(viewData.ConfirmButtonStyle == ButtonStyle.Normal ? "button.green" : "button.off").Main().Grow();
        // Searches inactive objects as well, since the popup is filled before it is shown.
        _confirm.GetInChildren<TextLabel>(inactive: true)[0].Say(viewData.ConfirmButton).In(viewData.ConfirmButtonStyle == ButtonStyle.Normal ? "text" : "muted");
        // The ways out belong together: cancel button, close button and back button are all
        // allowed or all barred. Barring only some would let the player slip past a message that
        // must be confirmed.
        _cancel.SetActive(viewData.ShowCancelButton);
        CloseButton.SceneObject.SetActive(viewData.ShowCancelButton);
        ShouldCloseOnBackButtonTap = viewData.ShowCancelButton;
        AnimateShow();
    }

    /// <summary>
    /// Also guards close requests that don't come from the visible button: without a way to cancel
    /// they are dropped.
    /// </summary>
    public override void HandleOnCloseTapped()
    {
        if (ShouldCloseOnBackButtonTap) base.HandleOnCloseTapped();
    }

    protected override void Build()
    {
        var place = Shape.New<RectTransform>("Machine", "", Body).Size(0, PictureSize);
        Light("cyan/50", place, Align.MiddleCenter, 0, 0, PictureSize * 2.2f, PictureSize * 1.5f);
        _machine = Picture(null, place, Align.MiddleCenter, 0, 0, PictureSize, PictureSize);
        _title = Text("", "title.center", Body);
        _subTitle = Text("", "heading.center", Body).In("gold+30");
        _description = Text("", "body.center", Body).SceneObject.Add<Localize>();
        _disclaimer = Text("", "caption.center", Body);
        var heroes = Row(Body);
        (heroes.ChildAlignment, _heroRow) = (Align.MiddleCenter, heroes.SceneObject);
        _heroes = CampaignRestrictionsButton.Create(heroes, anchor => _viewData.OnRestrictionButtonTapped?.Invoke(anchor));
        var buttons = Row(Body, 16);
        // Cancelling only hides the popup. The caller is not told, so it must not wait for an
        // answer.
        _cancel = Act(KalnLocalization.Ui.Button_Cancel, "button", buttons, AnimateHide).Main().Grow().SceneObject;
        // The button is looked up at the tap, as the field is still unset while this line runs.
        // The label given here is replaced at each Show.
        _confirm = Act("UI/MoW_Event_StartConfirmationPopup_Button_Confirm", "button.green", buttons, OnceRead(() => _viewData.OnConfirmButtonTapped(_confirm.SceneObject))).Main().Grow()
            .TellWhyNot(() => _viewData.ConfirmButtonStyle == ButtonStyle.Normal ? null : TermOf(KalnLocalization.Ui.DeploymentHud_NotEnoughUnits_Flyout));
        _confirm.SceneObject.Add<GreenAsGold>();
        _confirm.SceneObject.Add<Irrevocable>();
    }
}

/// <summary>Lets the player choose a machine for the event, and ends runs.</summary>
public sealed class ShowMachinesOfWarStartConfirmationPopupCommand(MenuSystems menus)
{
    /// <summary>
    /// After this many seconds the player sees an error, but the request is not withdrawn and its
    /// result still counts.
    /// </summary>
    private const int SelectUnitTimeoutInS = 10;
    private const string Texts = "UI/MoW_Event_StartConfirmationPopup_", EndRun = "UI/MoW_Event_Screen_Campaign_Button_End", Failed = "UI/MoW_Event_Generic_Error";

    private IMachinesOfWarEventProgression Event => menus.Player.MachinesOfWarEventProgression;
    private MachinesOfWarEvent_StartConfirmationPopup Popup => menus.machinesOfWarConfirmation.Get()!;

    /// <summary>Asks whether to choose this machine. If it has changed since the last event, the changes are shown first.</summary>
    /// <param name="onSelected">Called when the machine was chosen.</param>
    public void Execute(IUnitModel selectedMachineOfWar, Action onSelected)
    {
        var machine = selectedMachineOfWar.Id;
        // A changed machine takes two steps: a notice that can't be cancelled, whose button leads
        // to Ask. Otherwise Ask comes at once.
        if (!Event.ShouldShowUpdatedEventInfoPopup(machine)) Ask();
        else Popup.Show(new(
            machine, "UI/MoW_RevampInfo_Title", text => text.Show("UI/MoW_RevampInfo_Description"), "UI/MoW_RevampInfo_Button", _ => Ask(), ShowCancelButton: false));

        void Ask()
        {
            var (available, needed) = (Event.GetAvailableUnits(machine, null).Count, Event.GetMinUnitsOfGrandAllianceNeeded());
            // With 5 heroes needed, 5 are enough. With 4 the button turns grey but still reacts:
            // it explains the problem, and the popup stays open.
            var isEnough = available >= needed;
            Popup.Show(new(
                machine, $"{Texts}Title", text => KalnLocalization.MachinesOfWar.ConfirmationPopup_Description(text, needed), $"{Texts}Button_Confirm",
                isEnough ? _ => Select(machine, onSelected) : button => menus.FlyoutManager?.ShowGenericMessage(KalnLocalization.Ui.DeploymentHud_NotEnoughUnits_Flyout, button),
                KalnLocalization.Units.UnitNameTerm(machine), ConfirmButtonStyle: isEnough ? ButtonStyle.Normal : ButtonStyle.GreyedOutButStillTappable,
                AmountOfEligibleCharactersToBring: available,
                OnRestrictionButtonTapped: anchor => menus.TooltipManager?.ShowCharacterRestrictionForMachinesOfWarEvent(
                    anchor, menus.Player.UnitProgression, Event, selectedMachineOfWar, showHealth: false, tierIndex: null)));
        }
    }

    /// <summary>Asks whether to end the run.</summary>
    public void ExecuteEndRun(Action onConfirm) => ShowEnd($"{Texts}EndRun_Description", $"{Texts}EndRun_Disclaimer", onConfirm, canStay: true);

    /// <summary>Tells why the run is over. Does nothing while it goes on.</summary>
    public void TryExecuteEndedRun(RunStatus runStatus, Action onConfirm)
    {
        // The reason is the middle of two terms: BattlesCompleted leads to
        // "EndRunAfterBattle15_Description" and "EndRunAfterBattle15_Disclaimer" behind the common
        // prefix. A new status needs an entry here and both terms, or it counts as a run that goes
        // on.
        var reason = runStatus switch
        {
            RunStatus.BattlesCompleted => "EndRunAfterBattle15", RunStatus.NotEnoughUnitsLeft => "EndRunNotEnoughUnits", RunStatus.EventIsOver => "EndOfEvent", _ => null,
        };
        if (reason != null) ShowEnd($"{Texts}{reason}_Description", $"{Texts}{reason}_Disclaimer", onConfirm, canStay: false);
    }

    private void ShowEnd(string description, string disclaimer, Action onConfirm, bool canStay)
    {
        // Without a chosen machine, null or empty, no popup appears and onConfirm is not called.
        if (Event.GetChosenUnit() is { Length: > 0 } machine) Popup.Show(new(
            machine, $"{Texts}EndRun_Title", text => text.Show(description), EndRun, _ =>
            {
                // Confirming does not close the popup by itself. It is hidden first, so that
                // onConfirm is free to open the next menu.
                Popup.AnimateHide();
                onConfirm();
            }, Disclaimer: disclaimer, ShowCancelButton: canStay));
    }

    private void Select(string machine, Action onSelected)
    {
        // Shared by the timeout and the real result, which both end in Finish. Whichever comes
        // first decides what the player sees.
        var isOver = false;
        Popup.ImmediatelyHide();
        menus.viewCommandExecutor.ShowLoadingPopupWithTimeout("UI/MoW_Event_SelectUnit_InProgress", SelectUnitTimeoutInS, () => Finish(MowEventActionResult.Failure));
        Event.SelectUnit(machine, Finish);

        void Finish(MowEventActionResult result)
        {
            // If the timeout strikes after 10 seconds and success arrives after 12, the machine is
            // chosen despite the error shown, so onSelected must still run. A late failure changes
            // nothing and is ignored.
            if (isOver)
            {
                if (result != MowEventActionResult.Success) return;
                // After a timeout the popup may be open again, and has to be closed.
                if (!Popup.IsHidden()) Popup.ImmediatelyHide();
                onSelected();
                return;
            }
            // Set before anything is shown, so that a second call during the steps below is
            // already treated as late.
            isOver = true;
            if (result == MowEventActionResult.Success) menus.viewCommandExecutor.HideLoadingPopupAfter(onSelected);
            else menus.viewCommandExecutor.ShowLoadingErrorPopup(Failed);
        }
    }
}
