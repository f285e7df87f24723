/*
 * Carries the participants of a quest; the list can be null.
 */
namespace KalnMeta;

public class FetchQuestParticipantsResponseDto
{
    public List<QuestParticipantDto>? participants;
}
