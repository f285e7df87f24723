/*
 * Carries a kind of item, its level and an amount.
 */
using KalnCore;

namespace KalnMeta;

public class DustedItemDto
{
    public ItemConfigId itemConfigId;
    public Level level;
    public int amount;
}
