/** The teacher of the sample class. The address is reserved for examples and reaches nobody. */
export const teacher = {
  email: 'teacher@example.com',
  firstName: 'Maria Luisa',
  middleInitial: 'R',
  lastName: 'Santos',
  fullName: 'Maria Luisa R. Santos',
  school: 'Bagong Pag-asa Elementary School',
  schoolType: 'Public',
};

/**
 * The order here decides the usernames built below: 990001200001 + 100 for each section before +
 * the place in the list. The first of Sampaguita gets 990001200001 and the first of Narra
 * 990001200101. A name put in the middle therefore shifts the numbers of those after it, so new
 * ones go at the end. A section can hold 100 names at most: the 101st of Sampaguita would get the
 * number of Narra's first, and usernames must be unique.
 */
const sections = {
  Sampaguita: [
    'Abad, Jericho M.',
    'Aquino, Princess Mae D.',
    'Bautista, John Lloyd S.',
    'Castillo, Angel Grace P.',
    'Dela Cruz, Juan Miguel R.',
    'Domingo, Althea Joy C.',
    'Espiritu, Mark Anthony B.',
    'Flores, Kyla Marie T.',
    'Garcia, Nathaniel V.',
    'Ibañez, Samantha Rose L.',
    'Lim, Ethan Gabriel Y.',
    'Manalo, Trisha Anne G.',
    'Mendoza, Carl Justine A.',
    'Ocampo, Bea Nicole F.',
    'Peñaflor, Rafael N.',
  ],
  Narra: [
    'Agustin, Jhon Paul E.',
    'Balagtas, Czarina Faith O.',
    'Cabrera, Prince Aldrin M.',
    'De Guzman, Hannah Sophia R.',
    'Enriquez, Lance Christian D.',
    'Fernandez, Jasmine Q.',
    'Gonzales, Kurt Russel P.',
    'Hernandez, Mikaela S.',
    'Macaraeg, Joshua Emmanuel T.',
    'Navarro, Lovely Jane B.',
    'Pangilinan, Andrei Lorenzo C.',
    'Ramos, Precious Dianne H.',
    'Salonga, Ivan Karl I.',
    'Tolentino, Maria Angela V.',
    'Villanueva, Renz Marco U.',
  ],
};

/** Learner reference numbers of a school that doesn't exist. */
export const students = Object.entries(sections).flatMap(([section, names], half) =>
  names.map((fullName, place) => ({
    username: String(990001200001 + half * 100 + place),
    fullName,
    gradeLevel: 'Grade 6',
    section,
  })),
);
