/*
 * Pairs a reminder's id with its configuration for display; missing view commands become an empty
 * list, never null.
 */
using KalnCore;

namespace KalnMeta;

public class TimedReminderModel(string id, TimedReminderDto dto) : ITimedReminderModel
{
    public Timestamp<Milliseconds, Server> GetEndDate() => dto.endDate;
    public IReadOnlyList<string> GetViewCommandsConfigIds() => dto.viewCommandsConfigIds ?? [];
    public override string ToString() => $"_id: {id}, _dto: {dto}";
}
