/*
 * Carries one optional value, the energy player state, which stays null unless set.
 */
namespace KalnMeta;

public class StartSurvivalLocationResponseDto
{
    public EnergyPlayerStateDto? stamina;
}
