/*
 * Lets the player found a guild in a popup that frames a pooled edit form. Build puts the form
 * into the popup's body, Init hands over the guild progression, and Show fills the form with the
 * default guild, the price and the command to create it. Show needs both Init and Build to have
 * run.
 */
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Made at the first access and kept afterwards.
    /// </summary>
    public IMenu<GuildCreatePopup> guildCreate => field ??= Create<GuildCreatePopup>(it => it.Init(Player.guildProgression));
}

/// <summary>Lets the player found a guild.</summary>
public sealed class GuildCreatePopup : PanelPopup
{
    private IGuildProgression _guildProgression = null!;
    private EditGuildWidget _editGuildInstance = null!;

    protected override string Title => "UI/GuildsScreen_Create_Title";
    protected override float Width => 1000;

    public void Init(IGuildProgression guildProgression) => _guildProgression = guildProgression;

    public void Show()
    {
        _editGuildInstance.ShowToCreate(_guildProgression.GetDefaultGuild(), _guildProgression.GetCreateGuildCost(), ViewCommandExecutor.CreateGuild);
        AnimateShow();
    }

    public void Close() => AnimateHide();
    public void SetNameErrorMessage(KalnLocalization.LocalizeCallback localizeCallback) => _editGuildInstance.SetNameErrorMessage(localizeCallback);

    protected override void Build() => _editGuildInstance = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<EditGuildWidget>(), Stack(Body, 0).Transform);
}
