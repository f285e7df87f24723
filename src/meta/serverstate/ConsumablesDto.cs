/*
 * Groups amounts by ConsumableType and then by a text key, starting empty.
 */
namespace KalnMeta.PlayerState;

public class ConsumablesDto
{
    public Dictionary<ConsumableType, Dictionary<string, int>> consumableAmount = [];
}
