
/*
 * Opens the battle preview popup for one slot, given by zone id, part and slot.
 */
namespace KalnClient;

// Attacks in a guild war
public sealed partial class ViewCommandExecutor
{
    public void ShowGuildWarsBattlePreviewPopup(string warZoneId, int zonePartIndex, int slotIndex) => menus.guildWarsBattlePreviewPopup.Get()!.Show(warZoneId, zonePartIndex, slotIndex);
}
